/*
 * Answers place questions from the built-in town list alone. The text of a place is also its id:
 * predict gives out descriptions, find and details take such a text apart again through read, and
 * positionOf turns the town and street into coordinates. placeIdAt goes the other way, from
 * coordinates to the description of the nearest town. Nothing is kept between calls, so they may
 * come in any order.
 */
import { VlLanguageService } from "@/base/language/vl-language.service";
import { makeSearchable } from "@/base/utils/make-searchable";
import { inject } from "@/registry";
import type { Position } from "../camera";
import type { MapGround, MapService, PlaceDetails, PlacePrediction } from "../map-service";
import { OwnGround } from "./own-ground";
import { type Town, towns, townsByName } from "./towns";

const MOST = 5;
/** In degrees: how far from the middle of a town its streets lie. */
const TOWN_RADIUS = 0.02;

/**
 * Needs neither a key nor a network. It draws outlines, and knows towns but no streets: an address in a
 * town gets a spot of its own there, which is always the same.
 */
export class OwnMapService implements MapService {
  drawGround(element: HTMLElement): MapGround {
    return new OwnGround(element);
  }

  async predict(text: string): Promise<PlacePrediction[]> {
    const typed = makeSearchable(text.trim());
    if (!typed) return [];
    const isMeant = (name: string) => makeSearchable(name).startsWith(typed);
    // Several names can lead to one town object, as "Lisboa" and "Lisbon" do; the set keeps it
    // once.
    const found = new Set(
      [...townsByName].filter(([name]) => isMeant(name)).map(([, town]) => town),
    );
    const descriptions = [...found].slice(0, MOST).map(describe);
    const address = read(text);
    // Comes on top of the towns, so there can be six suggestions.
    if (address?.street) descriptions.unshift(`${address.street}, ${address.town.name}`);
    return descriptions.map((description) => ({ placeId: description, description }));
  }

  async find(text: string): Promise<Position | undefined> {
    const address = read(text);
    return address && positionOf(address);
  }

  async details(placeId: string): Promise<PlaceDetails> {
    const address = read(placeId);
    if (!address) throw new Error("There is no such place");
    const streetNumber = /(?:^|\s)(\d+\w?)$/.exec(address.street)?.[1];
    // Without a number the end would be -0, for which slice answers an empty text; undefined keeps
    // the whole street.
    const street = address.street.slice(0, -(streetNumber?.length ?? 0) || undefined).trim();
    return {
      googlePlaceId: placeId,
      ...positionOf(address),
      street: street || undefined,
      streetNumber,
      locality: address.town.name,
      countryCode: address.town.countryCode,
    };
  }

  async placeIdAt({ latitude, longitude }: Position): Promise<string> {
    // Degrees of longitude get narrower away from the equator, to half at 60 degrees, so they
    // count half.
    const distance = (town: Town) =>
      Math.hypot(town.latitude - latitude, (town.longitude - longitude) / 2);
    return describe(towns.reduce((near, town) => (distance(town) < distance(near) ? town : near)));
  }
}

interface Address {
  town: Town;
  /** Empty for the town itself. */
  street: string;
}

/** The last town that an address names is the one where it lies. */
function read(text: string): Address | undefined {
  // Spaces around text and name let only whole words match: "Rom" is not found in "Romanshorn".
  const searched = ` ${makeSearchable(text).replace(/[^\p{L}\p{N}]+/gu, " ")} `;
  let [town, last]: [Town | undefined, number] = [undefined, -1];
  for (const [name, known] of townsByName) {
    const place = searched.lastIndexOf(` ${makeSearchable(name)} `);
    if (place > last) [town, last] = [known, place];
  }
  if (!town) return undefined;
  const [first = ""] = text.split(",");
  // "München, Germany" means the town itself, so its first part is no street.
  return { town, street: text.includes(",") && !isTown(first) ? first.trim() : "" };
}

const isTown = (name: string) => townsByName.has(name.trim());

function positionOf({ town, street }: Address): Position {
  if (!street) return { latitude: town.latitude, longitude: town.longitude };
  let sum = 0;
  for (const letter of makeSearchable(street)) sum = (sum * 31 + letter.codePointAt(0)!) % 10_007;
  const angle = sum % 360;
  // Without the root the spots would crowd in the middle. A remainder of 25 gives about 0.01
  // degrees, and the fraction stays below 1.
  const distance = TOWN_RADIUS * Math.sqrt((sum % 101) / 101);
  return {
    latitude: town.latitude + distance * Math.sin(angle),
    longitude: town.longitude + distance * Math.cos(angle),
  };
}

function describe({ name, countryCode }: Town): string {
  const language = inject(VlLanguageService).getLanguage();
  return `${name}, ${new Intl.DisplayNames(language, { type: "region" }).of(countryCode)}`;
}
