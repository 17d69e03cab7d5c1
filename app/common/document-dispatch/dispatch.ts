import type { LanguageContainer } from "@/base/language/vl-language.service";
import type { Restriction } from "@/common/users/restriction";

/** What a kind of dispatch says, and each single dispatch after it. */
export interface DispatchSettings {
  title: LanguageContainer;
  description: LanguageContainer;
  /** Parts the name of a file from what says whose it is. */
  documentMarker?: string;
  /** That stands before the first marker, not after the last one. */
  documentMarkerPrefixEnabled?: boolean;
  important?: boolean;
  /** Whoever opens the documents has to prove who they are. */
  documentsProtected?: boolean;
  notification: { push: boolean; email: boolean; badge: boolean };
  /** Who sends such documents, and sees all that were sent. */
  ownerRestriction: Restriction;
}

/** A kind of documents that are sent to people one by one, such as payslips. */
export interface DocumentDispatchDefinition extends DispatchSettings {
  id: string;
  /** From 1. */
  position: number;
  favorite?: boolean;
  /** The profile field that says whose a file is. Without one, the person's id does. */
  customFieldId?: string;
}

export type NewDispatchDefinition = Omit<DocumentDispatchDefinition, "id" | "position">;

/** One dispatch of a kind: the payslips of November. */
export interface DocumentDispatchMapping extends DispatchSettings {
  id: string;
  dispatchDefinitionId: string;
  customFieldId?: string;
  customFieldNames?: LanguageContainer;
  stats?: { totalCount: number; deliveredCount: number };
}

export type NewDispatchMapping = Omit<DocumentDispatchMapping, "id" | "stats">;

/** One document of a dispatch, with the person that the back end has found for it. */
export interface DocumentDispatchMappingEntry {
  id: string;
  documentGalleryId: string;
  mimeType: string;
  documentName: string;
  userId?: string;
  firstName?: string;
  lastName?: string;
  /** What the name of the file says of the person. */
  customFieldValue?: string;
  delivered?: string;
  state: "NEW" | "DELIVERED" | "ERROR";
}
