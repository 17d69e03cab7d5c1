/*
 * Opens a popup with stars and sends the score on each tap; success closes it, while failure
 * leaves it open for another try.
 */
import { t } from "@/base/language/texts";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { VlPopupService } from "@/ui/popup/vl-popup.service";

/** Asks how good a translation is. The question stays open until the answer has arrived. */
export function rateTranslation(
  language: string,
  rate: (language: string, score: number) => Promise<unknown>,
): void {
  const notifications = inject(NotificationFactory);
  const send = async (score: number) => {
    notifications.showWithSpinner();
    try {
      const failure = "RateTranslation: Error rating translation";
      // The rating starts here, and told gets its promise together with the text for the failure.
      await inject(ServerErrorService).told(failure, rate(language, score));
    } catch {
      // Leaving here skips both the thanks and the closing, so the next tap can send again.
      return;
    }
    notifications.success(t("translation.notification.translation_rated_with_score", { score }));
    // The popup is declared further down, but this runs only after an await, when show has long
    // returned.
    popup.close();
  };
  const popup = inject(VlPopupService).show(
    t("translation.label.rate_translation"),
    "",
    [{ text: t("common.button.cancel") }],
    {
      stars: {
        worst: t("common.label.bad"),
        best: t("common.label.very_good"),
        onTap: (score) => void send(score),
      },
    },
  );
}
