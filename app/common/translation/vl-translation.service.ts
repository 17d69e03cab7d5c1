import { computed } from "vue";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { UserCacheService } from "@/common/users/user-cache.service";
import type { UserWrapper } from "@/common/users/user-wrapper";
import { inject } from "@/registry";
import { ReadingAloud } from "./reading-aloud";

/** Into which language the signed-in person gets what others have written. */
export class VlTranslationService {
  private readonly users = inject(UserCacheService);
  private readonly tenant = inject(TenantConfigurationService);
  /** Kept, since each of hundreds of messages asks. Nothing where texts aren't translated. */
  private readonly target = computed(() => {
    const { currentUser } = this.users;
    const isOn = this.tenant.getTenantProperties().languageTranslationEnabled;
    return isOn && currentUser ? this.languageOf(currentUser) : undefined;
  });
  private readonly voiceSettings = computed(
    () => this.users.currentUser?.user.frontendProperties?.accessibility,
  );

  async getUserTranslateToLanguage(): Promise<string> {
    return this.languageOf(await this.users.getCurrentUser());
  }

  /** Whether a text in that language is one to translate, as far as the person is known. */
  offersTranslation(from?: string): boolean {
    return this.target.value !== undefined && from !== this.target.value;
  }

  /** Long texts and short ones are read aloud by settings of their own. */
  offersVoice(isRichContent: boolean): boolean {
    const settings = this.voiceSettings.value;
    const isOn = isRichContent
      ? settings?.showTextToSpeechForRichContent
      : settings?.showTextToSpeechForChatAndComments;
    return Boolean(isOn) && ReadingAloud.isSupported;
  }

  getDeviceLanguageForTranslation(): string {
    const code = navigator.language.slice(0, 2);
    const { languageTranslations = [] } = this.tenant.getTenantProperties();
    return languageTranslations.includes(code) ? code : "en";
  }

  private languageOf({ user }: UserWrapper): string {
    return user.languageTranslation || this.getDeviceLanguageForTranslation();
  }
}
