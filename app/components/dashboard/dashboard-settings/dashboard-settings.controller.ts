import { t } from "@/base/language/texts";
import { type AppTheme, VlLocalSettings } from "@/base/storage/local-settings.service";
import { themeOfCompany } from "@/base/tenant/dark-mode";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";

/** How the app looks to this person, on this device. */
export class DashboardSettingsController extends DialogController {
  private readonly settings = inject(VlLocalSettings);
  private readonly tenant = inject(TenantConfigurationService);
  private readonly themeOfCompany = themeOfCompany(this.tenant.getTenantProperties());

  appTheme: AppTheme = this.settings.getAppTheme() ?? this.themeOfCompany ?? "";

  get possibleThemeValues(): { value: AppTheme; text: string }[] {
    const themes = [
      { value: "personal_automatic", text: t("common.label.theme.automatic") },
      { value: "LIGHT", text: t("common.label.theme.light") },
      { value: "DARK", text: t("common.label.theme.dark") },
    ] as const;
    const ofCompany = themes.find(({ value }) => value === this.themeOfCompany) ?? themes[0];
    const preselection = t("appearance.label.themeTenant", { themeTenant: ofCompany.text });
    return [{ value: "", text: preselection }, ...themes];
  }

  save(): void {
    this.settings.setAppTheme(this.appTheme);
    this.tenant.theme.updateTheme(this.tenant.getTenantProperties());
    this.closeModal();
  }
}
