import type { LanguageContainer } from "@/base/language/vl-language.service";
import type { ThingType } from "@/common/access/shared-settings";
import type { Restriction } from "@/common/users/restriction";

export interface MapRecord {
  id: string;
  names: LanguageContainer;
  types: MapType[];
  entries: MapEntry[];
  readerRestriction: Restriction;
  /** May write locations, too. */
  authorRestriction: Restriction;
  /** May also change and delete the map. */
  ownerRestriction: Restriction;
  activeInInternalArea: boolean;
  activeInPublicArea?: boolean;
  /** The back end adds where the people are. That is fixed when the map is made. */
  userLocationEnabled: boolean;
  /** The profile field whose values are the types of such a map. */
  customFieldId?: string;
  favorite?: boolean;
}

export interface MapType extends ThingType {
  /** The value of the profile field for which the type stands. */
  multiSelectAttributeId?: string;
}

export interface MapEntry {
  entryId: string;
  typeId?: string;
  /** Comes from somebody's profile. */
  automatic?: boolean;
  userId?: string;
  /** By language. */
  infos: Record<string, MapEntryInfo>;
}

export interface MapEntryInfo {
  title: string;
  address: string;
  /** Missing until the address was found. Some are stored as text. */
  latitude?: number | string;
  longitude?: number | string;
  phone?: string;
  email?: string;
  link?: string;
  description?: string;
}

export type NewMap = Omit<MapRecord, "id" | "entries" | "favorite">;
export type NewMapEntry = Omit<MapEntry, "entryId">;
