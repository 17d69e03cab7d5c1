/*
 * Backs a dialog with a single choice, the theme. The field appTheme starts from the own choice or
 * the company's, possibleThemeValues lists what can replace it, and save stores it, updates the
 * theme and closes the dialog. Until save runs, a change lives only in the field.
 */
import { t } from "@/base/language/texts";
import { type AppTheme, VlLocalSettings } from "@/base/storage/local-settings.service";
import { themeOfCompany } from "@/base/tenant/dark-mode";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";

export interface ThemeOption {
  value: AppTheme;
  text: string;
  /** Without one of its own the app follows the system. */
  look?: "light" | "dark";
}

/** How the app looks to this person, on this device. */
export class DashboardSettingsController extends DialogController {
  private readonly settings = inject(VlLocalSettings);
  private readonly tenant = inject(TenantConfigurationService);
  private readonly themeOfCompany = themeOfCompany(this.tenant.getTenantProperties());

  appTheme: AppTheme = this.settings.getAppTheme() ?? this.themeOfCompany ?? "";

  get possibleThemeValues(): ThemeOption[] {
    const automatic = {
      value: "personal_automatic",
      text: t("common.label.theme.automatic"),
    } as const;
    const themes: ThemeOption[] = [
      automatic,
      { value: "LIGHT", text: t("common.label.theme.light"), look: "light" },
      { value: "DARK", text: t("common.label.theme.dark"), look: "dark" },
    ];
    // Without a match the automatic entry stands in, so the text below has a theme to name in
    // every case.
    const ofCompany = themes.find(({ value }) => value === this.themeOfCompany) ?? automatic;
    const preselection = t("appearance.label.themeTenant", { themeTenant: ofCompany.text });
    // Four entries in all: the one for "" comes first and borrows the look of the company's theme,
    // so LIGHT gives it the look "light".
    return [{ ...ofCompany, value: "", text: preselection }, ...themes];
  }

  save(): void {
    this.settings.setAppTheme(this.appTheme);
    this.tenant.theme.updateTheme(this.tenant.getTenantProperties());
    this.closeModal();
  }
}
