import { reactive } from "vue";
import { t } from "@/base/language/texts";
import { warnOnReloadPage } from "@/base/utils/leave-page";
import { inject } from "@/registry";
import { copyTextToClipboard } from "@/ui/notification/clipboard";
import { VlPopupService } from "./vl-popup.service";

/** Below the words of a popup: a text that would be lost with it. */
export const wordsToCopy = (value: string) =>
  reactive({ type: "textarea" as const, label: t("form-template-view.label.your_text"), value });

/** Says why a text can't get where it was written for. Settles when the person has done with it. */
export async function offerToCopy(title: string, body: string, words: string): Promise<void> {
  const popup = inject(VlPopupService).show(
    title,
    body,
    [
      { text: t("common.button.close") },
      {
        text: t("common.button.copy"),
        type: "main",
        attempt: () => copyTextToClipboard(words),
      },
    ],
    { isCaution: true, mustBeAnswered: true },
  );
  popup.content.input = wordsToCopy(words);
  const stopWarning = warnOnReloadPage();
  await popup;
  stopWarning();
}
