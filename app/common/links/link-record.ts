import type { LanguageContainer } from "@/base/language/vl-language.service";
import type { Restriction } from "@/common/users/restriction";

/** A web page that the company puts at hand for its people. */
export interface LinkRecord {
  id: string;
  names: LanguageContainer;
  urls: LanguageContainer;
  /** From 1. */
  position: number;
  favorite?: boolean;
  /** Everybody's favourite, which nobody can take away. */
  favoriteCompany?: boolean;
  /** Shows within the app. */
  embedded?: boolean;
  /** A data URL. */
  imageBase64?: string;
  readerRestriction: Restriction;
  activeInInternalArea: boolean;
  activeInPublicArea?: boolean;
  iosOnly?: boolean;
  androidOnly?: boolean;
  webOnly?: boolean;
}

export type NewLink = Omit<LinkRecord, "id" | "position" | "favorite">;
