/*
 * Fetches the map script of Google at run time and wraps it as the `MapService` the app works
 * with. The promise of the loader is fulfilled when the script calls a function on `window`, and
 * only then is the wrapper built, since its parts are constructors from the script. Its searches
 * go through `ask`, which turns callbacks with a status into promises. The camera's square world
 * is turned back into degrees before the map gets it.
 */
import { VlLanguageService } from "@/base/language/vl-language.service";
import { BASE_CONFIG } from "@/config";
import { inject } from "@/registry";
import type { Camera, Position } from "../camera";
import type { MapGround, MapService, PlaceDetails, PlacePrediction } from "../map-service";

/** The part of the service's script that the app calls. */
interface Script {
  Map: new (element: HTMLElement, options: object) => { moveCamera(camera: object): void };
  Geocoder: new () => {
    geocode(query: object, answer: Answer<{ place_id: string }[]>): void;
  };
  places: {
    AutocompleteService: new () => {
      getPlacePredictions(query: object, answer: Answer<Prediction[]>): void;
    };
    PlacesService: new (element: HTMLElement) => {
      getDetails(query: object, answer: Answer<FoundPlace>): void;
      findPlaceFromQuery(query: object, answer: Answer<FoundPlace[]>): void;
    };
  };
}

/**
 * The status tells success from failure.
 */
type Answer<T> = (answer: T | null, status: string) => void;

interface Prediction {
  place_id: string;
  terms: { value: string }[];
}

interface FoundPlace {
  geometry: { location: { lat(): number; lng(): number } };
  address_components?: { types: string[]; long_name: string; short_name: string }[];
}

/**
 * Both are optional, since neither exists before the first load.
 */
declare global {
  interface Window {
    google?: { maps: Script };
    googleMapsInitialized?: () => void;
  }
}

const SCRIPT_ID = "google-maps-script";

/** Rejects when the script cannot be had now, such as without a network. */
export function loadOutsideMapService(key: string): Promise<MapService> {
  return new Promise((resolve, reject) => {
    // Has to be in place before the script is appended, which calls it by the name given as
    // `callback`.
    window.googleMapsInitialized = () => resolve(new OutsideMapService(window.google!.maps));
    // A new attempt replaces the element of an earlier one, so the id stays unique.
    document.getElementById(SCRIPT_ID)?.remove();
    const query = new URLSearchParams({
      key,
      libraries: "places",
      language: inject(VlLanguageService).getLanguage(),
      callback: "googleMapsInitialized",
    });
    const script = document.createElement("script");
    script.id = SCRIPT_ID;
    script.async = true;
    script.src = `https://${BASE_CONFIG.settings.mapServiceScriptHostname}/maps/api/js?${query}`;
    script.onerror = () => reject(new Error("The script of the map service cannot be loaded"));
    document.body.append(script);
  });
}

class OutsideMapService implements MapService {
  readonly attribution = "Google Maps";
  private readonly predictions;
  private readonly places;
  private readonly geocoder;

  constructor(private readonly script: Script) {
    this.predictions = new script.places.AutocompleteService();
    // The constructor wants an element, so it gets one that is not part of the page.
    this.places = new script.places.PlacesService(document.createElement("div"));
    this.geocoder = new script.Geocoder();
  }

  drawGround(element: HTMLElement): MapGround {
    // The ground takes no input of its own and moves only by `show`. Fractional zoom lets it
    // follow small steps: a wheel delta of 100 changes the zoom by a third in `followHands`.
    const map = new this.script.Map(element, {
      mapTypeId: "roadmap",
      disableDefaultUI: true,
      gestureHandling: "none",
      keyboardShortcuts: false,
      isFractionalZoomEnabled: true,
    });
    return {
      show: (camera) => map.moveCamera({ center: centerOf(camera), zoom: camera.zoom }),
      end: () => element.replaceChildren(),
    };
  }

  async predict(input: string): Promise<PlacePrediction[]> {
    const found = await ask<Prediction[]>((answer) =>
      this.predictions.getPlacePredictions({ input }, answer),
    );
    return (found ?? []).map(({ place_id: placeId, terms }) => {
      // The last of many terms is the country.
      const shown = terms.length > 2 ? terms.slice(0, -1) : terms;
      // "Main Street, Hamburg, Germany" becomes "Main Street, Hamburg", while "Paris, France"
      // keeps both terms.
      return { placeId, description: shown.map(({ value }) => value).join(", ") };
    });
  }

  async find(query: string): Promise<Position | undefined> {
    const fields = ["formatted_address", "name", "geometry", "place_id"];
    const found = await ask<FoundPlace[]>((answer) =>
      this.places.findPlaceFromQuery({ query, fields }, answer),
    );
    // The first hit counts; an empty list gives undefined, as no result does.
    return found?.[0] && positionOf(found[0]);
  }

  /**
   * Unlike `find`, this rejects when nothing is found, since the id stands for a place that was
   * known before.
   */
  async details(placeId: string): Promise<PlaceDetails> {
    const place = await ask<FoundPlace>((answer) => this.places.getDetails({ placeId }, answer));
    if (!place) throw new Error("The map service does not know the place any more");
    // Stores the id that was asked for. Parts missing from the address are there as undefined.
    return { googlePlaceId: placeId, ...positionOf(place), ...addressOf(place) };
  }

  async placeIdAt({ latitude, longitude }: Position): Promise<string> {
    const location = { lat: latitude, lng: longitude };
    const found = await ask<{ place_id: string }[]>((answer) =>
      this.geocoder.geocode({ location }, answer),
    );
    if (!found?.[0]) throw new Error("The map service knows no place there");
    return found[0].place_id;
  }
}

/** Answers nothing where nothing was found. */
function ask<T>(question: (answer: Answer<T>) => void): Promise<T | undefined> {
  // "ZERO_RESULTS" is an ordinary outcome and resolves to undefined. Any other status than "OK",
  // such as "OVER_QUERY_LIMIT", rejects with its name in the message.
  return new Promise((resolve, reject) => {
    question((answer, status) => {
      if (status === "OK") resolve(answer ?? undefined);
      else if (status === "ZERO_RESULTS") resolve(undefined);
      else reject(new Error(`The map service answers ${status}`));
    });
  });
}

function positionOf({ geometry: { location } }: FoundPlace): Position {
  return { latitude: location.lat(), longitude: location.lng() };
}

function addressOf({ address_components: parts = [] }: FoundPlace): Partial<PlaceDetails> {
  // Where several parts have the type, the last one is taken. A place without address parts leaves
  // every field undefined.
  const part = (type: string) => parts.findLast(({ types }) => types.includes(type));
  return {
    streetNumber: part("street_number")?.long_name,
    street: part("route")?.long_name,
    subLocalityLevelOne: part("sublocality_level_1")?.long_name,
    locality: part("locality")?.long_name,
    countryCode: part("country")?.short_name,
  };
}

/**
 * Undoes `project`: the middle, 0.5 and 0.5, is latitude 0 and longitude 0, and x 0.75 with y 0.25
 * is longitude 90 and latitude about 66.5. A change to one needs the same change to the other.
 */
function centerOf({ x, y }: Camera): { lat: number; lng: number } {
  const latitude = Math.atan(Math.sinh(Math.PI * (1 - 2 * y)));
  return { lat: (latitude * 180) / Math.PI, lng: (x - 0.5) * 360 };
}
