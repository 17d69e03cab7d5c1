import { VlLanguageService } from "@/base/language/vl-language.service";
import type { MapPin } from "@/common/places/map-marks";
import { inject } from "@/registry";
import type { MapEntry, MapEntryInfo, MapRecord, MapType } from "./map-record";

/** A location of a map as people read it: every text in their language or, where it is missing, in another. */
export interface MapPlace extends MapPin {
  entry: MapEntry;
  /** The name of its type. */
  type?: string;
  address: string;
  description: string;
  phone: string;
  email: string;
  /** Only of a page. */
  link?: string;
}

const UNKNOWN_TYPE = "#888888";
/** About three metres, in degrees. */
const APART = 0.00003;

/** The locations of a map, but for those whose position is missing. */
export function placesOf({ types, entries }: Pick<MapRecord, "types" | "entries">): MapPlace[] {
  const byId = new Map(types.map((type) => [type.typeId, type]));
  const taken = new Map<string, number>();
  return entries.flatMap((entry) => {
    const place = readEntry(entry, byId.get(entry.typeId));
    if (!place) return [];
    // Several at one spot stand in a row, so that each can be tapped.
    const spot = `${place.latitude} ${place.longitude}`;
    const before = taken.get(spot) ?? 0;
    taken.set(spot, before + 1);
    return { ...place, longitude: place.longitude + before * APART };
  });
}

function readEntry(entry: MapEntry, type?: MapType): MapPlace | undefined {
  const languages = inject(VlLanguageService);
  const read = (field: keyof MapEntryInfo) =>
    String(
      languages.getLanguageContentViaContainerAndSubElement(entry.infos, undefined, field) ?? "",
    );
  const info = languages.getLanguageContentViaCallback((code) => {
    const one = entry.infos[code];
    return isPosition(one) ? one : undefined;
  });
  if (!info) return undefined;
  const typeName = type && languages.getLanguageContentViaContainer(type.names);
  return {
    entry,
    id: entry.entryId,
    name: read("title"),
    latitude: Number(info.latitude),
    longitude: Number(info.longitude),
    color: type?.color ?? UNKNOWN_TYPE,
    type: typeName,
    label: typeName && [...typeName][0],
    address: read("address"),
    description: read("description"),
    phone: read("phone"),
    email: read("email"),
    link: toPage(read("link")),
  };
}

export function isPosition(info?: Partial<MapEntryInfo>): boolean {
  return [info?.latitude, info?.longitude].every(
    (value) =>
      value !== undefined && value !== null && value !== "" && Number.isFinite(Number(value)),
  );
}

/** Nothing for an address that is none of a page: a tap must never run what somebody has typed there. */
function toPage(link: string): string | undefined {
  const address = /^[a-z][a-z\d+.-]*:(?!\d)/i.test(link) ? link : `https://${link}`;
  return link && /^https?:/i.test(address) && URL.canParse(address) ? address : undefined;
}
