import { t } from "@/base/language/texts";
import { inject } from "@/registry";
import { VlPopupService } from "@/ui/popup/vl-popup.service";

/** Asks whoever saves texts that somebody else has rewritten meanwhile. */
export async function mayReplaceTexts(): Promise<boolean> {
  const answer = await inject(VlPopupService).confirm(
    t("channel.popup.title.text_changed_meanwhile"),
    t("channel.popup.body.text_changed_meanwhile"),
    t("channel.button.replace_text"),
  );
  return Boolean(answer);
}
