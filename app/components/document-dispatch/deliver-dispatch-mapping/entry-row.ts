/*
 * Derives from one entry the texts that a table row shows, and lays them over the entry's own
 * values. Nothing is kept between calls; the language and the date format are asked for as the row
 * is made.
 */
import { t, type TextKey } from "@/base/language/texts";
import type { DocumentDispatchMappingEntry } from "@/common/document-dispatch/dispatch";
import { generateUserDisplayName } from "@/common/users/user-wrapper";
import { inject } from "@/registry";
import { VlDateFormatService } from "@/ui/date/vl-date-format.service";

/** A document of a dispatch, with what the table says of it. */
export interface EntryRow extends DocumentDispatchMappingEntry {
  /** Without a recipient, why there is none. */
  userName: string;
  identifierValue: string;
  deliveredDate: string;
  stateFormatted: string;
}

export function entryRow(entry: DocumentDispatchMappingEntry): EntryRow {
  const { userId, firstName, lastName, customFieldValue, delivered, state } = entry;
  const names = { firstname: firstName, lastname: lastName };
  const isKnown = ["NEW", "DELIVERED", "ERROR"].includes(state);
  // The cast only satisfies the type checker. The key is looked up for the three states above, so
  // "DELIVERED" is read from common.label.status.delivered, while another state is shown as it
  // came.
  const stateKey = `common.label.status.${state.toLowerCase()}` as TextKey;
  return {
    ...entry,
    userName: userId ? generateUserDisplayName(names, "short") : reasonOf(customFieldValue),
    identifierValue: customFieldValue || userId || "",
    deliveredDate: delivered ? inject(VlDateFormatService).formatDateSortable(delivered) : "",
    stateFormatted: isKnown ? t(stateKey) : state,
  };
}

/**
 * Called only for an entry without a user id.
 */
function reasonOf(identifier?: string): string {
  return identifier
    ? t("document-dispatch-delivery.text.unknown_identifier")
    : t("document-dispatch-delivery.text.no_identifier");
}
