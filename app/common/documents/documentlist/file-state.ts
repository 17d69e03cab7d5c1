import { t } from "@/base/language/texts";
import { inject } from "@/registry";
import type { DocumentMetadata } from "../document";
import { DocumentOpener } from "../document-opener.service";

/** What happens to a file that is there, in words. */
export function describeState(document: DocumentMetadata): string | undefined {
  if (document.virusFound) return t("documents.label.virus_found");
  const state = inject(DocumentOpener).states[document.galleryId];
  if (state === "running") return t("messages.hintlabel.downloading");
  return state === "failed" ? t("messages.label.error_downloading_file") : undefined;
}
