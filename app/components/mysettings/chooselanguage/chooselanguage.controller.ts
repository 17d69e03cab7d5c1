/*
 * Lets people choose the language of the app and, if the company offers it, the one that texts are
 * translated into. Both setters work alike: they remember the choice, show a spinner, save, and
 * forget the choice at the end. The getters prefer the remembered choice, so the selection moves
 * at once and returns to the stored value if the save fails.
 */
import type { UiLanguage } from "@/base/language/languages";
import { type LanguageCode, NATIVE_NAMES } from "@/base/language/native-names";
import { sortedByName } from "@/base/language/sort-names";
import { t } from "@/base/language/texts";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { UserService } from "@/base/session/user.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { VlTranslationService } from "@/common/translation/vl-translation.service";
import { ProfileEditsService } from "@/common/users/profile-edits.service";
import { UserCacheService } from "@/common/users/user-cache.service";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";

interface ChooseLanguageParameters {
  /** Leaves out the language of the app. */
  showTranslationLanguageOnly?: boolean;
}

export class ChooseLanguageController extends DialogController<ChooseLanguageParameters> {
  private readonly language = inject(VlLanguageService);
  private readonly translation = inject(VlTranslationService);
  private readonly tenant = inject(TenantConfigurationService).getTenantProperties();
  private readonly user = inject(UserService);
  private readonly users = inject(UserCacheService);
  private readonly profiles = inject(ProfileEditsService);
  private readonly notifications = inject(NotificationFactory);
  private readonly serverErrors = inject(ServerErrorService);

  readonly showTranslationLanguageOnly = this.parameters.showTranslationLanguageOnly;
  /**
   * Worked out once, when the dialog is made. Somebody signed out gets no translation choice, as
   * it is saved with the profile.
   */
  readonly offersTranslation = this.user.signedIn() && this.tenant.languageTranslationEnabled;

  /** Chosen, and on its way to the back end. */
  private newLanguage?: UiLanguage;
  private newLanguageForTranslation?: string;

  get selectedLanguageKey(): UiLanguage {
    return this.newLanguage ?? this.language.getLanguage();
  }

  /** Empty for the language of the device. */
  get selectedLanguageForTranslation(): string {
    // An empty string is a real choice here. With || instead of ??, picking the device language
    // would go on showing the stored one until the save is done.
    return this.newLanguageForTranslation ?? this.users.currentUser?.user.languageTranslation ?? "";
  }

  get languages() {
    const languages = this.language.getAvailableLanguages(true);
    return languages.map(({ key, description }) => ({ value: key, text: description }));
  }

  get possibleLanguagesForTranslation() {
    // The cast lets the code be used in a text key. Nothing checks it at run time.
    const device = this.translation.getDeviceLanguageForTranslation() as LanguageCode;
    // Codes without a native name are left out, as their text would begin with "undefined". With
    // an English app, "de" becomes "Deutsch (German)".
    const languages = (this.tenant.languageTranslations ?? [])
      .filter((code): code is LanguageCode => code in NATIVE_NAMES)
      .map((code) => ({ value: code, text: `${NATIVE_NAMES[code]} (${nameOf(code)})` }));
    const ofDevice = t("mysettings.chooselanguage.device_language", { language: nameOf(device) });
    // The device entry is put in front after the sorting, so it stays first whatever its text is.
    return [{ value: "", text: ofDevice }, ...sortedByName(languages, ({ text }) => text)];
  }

  async setLanguage(language: UiLanguage): Promise<void> {
    this.newLanguage = language;
    this.notifications.showWithSpinner();
    try {
      // The profile comes first: if that request fails, the app keeps its old language. Without a
      // signed-in person there is no profile to write, and only the app changes.
      if (this.user.signedIn()) await this.profiles.updateUserLanguage(language);
      await this.language.setLanguageAndNotify(language);
      this.notifications.success(t("mysettings.notification.body.choose_language_success"));
      // With translation on offer the dialog stays open, so that the second language can be chosen
      // as well.
      if (!this.offersTranslation) this.closeModal();
    } catch (error) {
      // On success the next message follows the spinner. Here it is taken away first, because
      // handleError may end the method without the message below.
      this.notifications.hide();
      if (this.serverErrors.handleError(error)) return;
      void this.notifications.error(
        t("mysettings.notification.body.choose_language_error"),
        t("mysettings.notification.title.choose_language_error"),
      );
    } finally {
      // From here on the language service decides what is selected: the new language after a
      // success, the old one if the change did not get that far.
      this.newLanguage = undefined;
    }
  }

  async changeLanguageForTranslation(language: string): Promise<void> {
    this.newLanguageForTranslation = language;
    this.notifications.showWithSpinner();
    try {
      await this.profiles.updateUserTranslationLanguage(language);
      this.notifications.success(t("common.notification.save_success"));
    } catch (error) {
      this.notifications.hide();
      // The general message appears only if handleError has not dealt with the error.
      if (!this.serverErrors.handleError(error)) void this.notifications.unexpectedError();
    } finally {
      this.newLanguageForTranslation = undefined;
    }
  }
}

/**
 * Gives the name in the language of the app, unlike NATIVE_NAMES, which has each language's name
 * for itself.
 */
function nameOf(code: LanguageCode): string {
  return t(`common.language.${code}`);
}
