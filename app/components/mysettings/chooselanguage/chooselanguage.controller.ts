import type { UiLanguage } from "@/common/language/languages";
import { type LanguageCode, NATIVE_NAMES } from "@/common/language/native-names";
import { t } from "@/common/language/texts";
import { VlLanguageService } from "@/common/language/vl-language.service";
import { DialogController } from "@/common/modal/dialog";
import { NotificationFactory } from "@/common/notification/notification.factory";
import { ServerErrorService } from "@/common/requests/server-error.service";
import { UserService } from "@/common/sign-in/user.service";
import { TenantConfigurationService } from "@/common/tenant/tenant-configuration.service";
import { VlTranslationService } from "@/common/translation/vl-translation.service";
import { UserCacheService } from "@/common/users/user-cache.service";
import { makeSearchable } from "@/common/utils/make-searchable";
import { inject } from "@/registry";

export interface ChooseLanguageParameters {
  /** Leaves out the language of the app. */
  showTranslationLanguageOnly?: boolean;
}

export class ChooseLanguageController extends DialogController<ChooseLanguageParameters> {
  private readonly language = inject(VlLanguageService);
  private readonly translation = inject(VlTranslationService);
  private readonly tenant = inject(TenantConfigurationService).getTenantProperties();
  private readonly user = inject(UserService);
  private readonly users = inject(UserCacheService);
  private readonly notifications = inject(NotificationFactory);
  private readonly serverErrors = inject(ServerErrorService);

  readonly showTranslationLanguageOnly = this.parameters.showTranslationLanguageOnly;
  readonly offersTranslation = this.user.signedIn() && this.tenant.languageTranslationEnabled;

  /** Chosen, and on its way to the back end. */
  private newLanguage?: UiLanguage;
  private newLanguageForTranslation?: string;

  get selectedLanguageKey(): UiLanguage {
    return this.newLanguage ?? this.language.getLanguage();
  }

  /** Empty for the language of the device. */
  get selectedLanguageForTranslation(): string {
    return this.newLanguageForTranslation ?? this.users.currentUser?.user.languageTranslation ?? "";
  }

  get languages() {
    const languages = this.language.getAvailableLanguages(true);
    return languages.map(({ key, description }) => ({ value: key, text: description }));
  }

  get possibleLanguagesForTranslation() {
    const device = this.translation.getDeviceLanguageForTranslation() as LanguageCode;
    const languages = (this.tenant.languageTranslations ?? [])
      .filter((code): code is LanguageCode => code in NATIVE_NAMES)
      .map((code) => ({ value: code, text: `${NATIVE_NAMES[code]} (${nameOf(code)})` }))
      .sort((a, b) => (makeSearchable(a.text) < makeSearchable(b.text) ? -1 : 1));
    const ofDevice = t("mysettings.chooselanguage.device_language", { language: nameOf(device) });
    return [{ value: "", text: ofDevice }, ...languages];
  }

  async setLanguage(language: UiLanguage): Promise<void> {
    this.newLanguage = language;
    this.notifications.showWithSpinner();
    try {
      if (this.user.signedIn()) await this.users.updateUserLanguage(language);
      await this.language.setLanguageAndNotify(language);
      this.notifications.success(t("mysettings.notification.body.choose_language_success"));
      if (!this.offersTranslation) this.closeModal();
    } catch (error) {
      this.notifications.hide();
      if (this.serverErrors.handleError(error)) return;
      void this.notifications.error(
        t("mysettings.notification.body.choose_language_error"),
        t("mysettings.notification.title.choose_language_error"),
      );
    } finally {
      this.newLanguage = undefined;
    }
  }

  async changeLanguageForTranslation(language: string): Promise<void> {
    this.newLanguageForTranslation = language;
    this.notifications.showWithSpinner();
    try {
      await this.users.updateUserTranslationLanguage(language);
      this.notifications.success(t("common.notification.save_success"));
    } catch (error) {
      this.notifications.hide();
      if (!this.serverErrors.handleError(error)) void this.notifications.unexpectedError();
    } finally {
      this.newLanguageForTranslation = undefined;
    }
  }
}

function nameOf(code: LanguageCode): string {
  return t(`common.language.${code}`);
}
