/*
 * Hands rating over to the device: it opens the store directly, or passes all texts for the prompt
 * and learns only whether the person wants to give feedback. In that case a mail to the configured
 * address follows.
 */
import { t } from "@/base/language/texts";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { SendEmailService } from "@/common/support/send-email.service";
import { BASE_CONFIG } from "@/config";
import { deviceStoreRating, type StorePlaces } from "@/device/store-rating";
import { inject } from "@/registry";

/** Leads to the store of the phone those who like the app, and those who don't to us. */
export class AppRateService {
  async rateOurApp(): Promise<void> {
    await deviceStoreRating.openStore(storePlaces());
  }

  /** The phone knows when it is time to ask. */
  async promptForRating(): Promise<void> {
    const [yes, no] = [t("common.button.yes"), t("common.button.no")];
    // All three questions go along at once, since the answer to `ask` is a single yes or no about
    // feedback, with no step between in which to send more texts.
    const questions = {
      appName: BASE_CONFIG.settings.appName,
      language: inject(VlLanguageService).getLanguage(),
      doesLike: { title: t("app-rate.popup.initial.appRatePromptTitle"), yes, no },
      rating: {
        title: t("app-rate.popup.does-like.title"),
        message: t("app-rate.popup.does-like.message"),
        rate: t("app-rate.popup.does-like.rate-button"),
        later: t("app-rate.popup.does-like.later-button"),
        decline: t("app-rate.popup.does-like.cancel-button"),
      },
      feedback: { title: t("app-rate.popup.does-not-like.feedbackPromptTitle"), yes, no },
    };
    const hasFeedback = await deviceStoreRating.ask(questions, storePlaces());
    // Without a wish for feedback nothing is left to do here.
    if (!hasFeedback) return;
    await inject(SendEmailService).sendFeedback(BASE_CONFIG.settings.ratingFeedbackEmailAddress);
  }
}

function storePlaces(): StorePlaces {
  const { appleId, appIdentifierAndroid } = BASE_CONFIG.settings;
  // Both places are filled in whatever the phone; a `market:` address opens the store app on
  // Android.
  return { appleId, androidAddress: `market://details?id=${appIdentifierAndroid}` };
}
