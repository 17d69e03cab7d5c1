import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { UserCacheService } from "@/common/users/user-cache.service";
import { inject } from "@/registry";

/** Into which language the signed-in person gets what others have written. */
export class VlTranslationService {
  private readonly users = inject(UserCacheService);
  private readonly tenant = inject(TenantConfigurationService);

  async getUserTranslateToLanguage(): Promise<string> {
    const { user } = await this.users.getCurrentUser();
    return user.languageTranslation || this.getDeviceLanguageForTranslation();
  }

  getDeviceLanguageForTranslation(): string {
    const code = navigator.language.slice(0, 2);
    const { languageTranslations = [] } = this.tenant.getTenantProperties();
    return languageTranslations.includes(code) ? code : "en";
  }
}
