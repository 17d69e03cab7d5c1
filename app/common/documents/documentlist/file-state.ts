/*
 * Turns a file's virus mark, or else the opener's state for its id, into a text; any other state,
 * or none, gives undefined.
 */
import { t } from "@/base/language/texts";
import { inject } from "@/registry";
import type { DocumentMetadata } from "../document";
import { DocumentOpenerService } from "../document-opener.service";

/** What happens to a file that is there, in words. */
export function describeState({
  galleryId,
  virusFound,
}: Pick<DocumentMetadata, "galleryId" | "virusFound">): string | undefined {
  // The virus comes first, whatever the state of a download is.
  if (virusFound) return t("documents.label.virus_found");
  const state = inject(DocumentOpenerService).states[galleryId];
  if (state === "running") return t("messages.hintlabel.downloading");
  if (state === "deleting") return t("messages.hintlabel.deleting");
  return state === "failed" ? t("messages.label.error_downloading_file") : undefined;
}
