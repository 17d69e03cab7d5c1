/*
 * Backs a dialog in which a person sets the theme and what the start page shows. Opening it copies
 * the present choices into draft and appTheme, the getters offer the values to pick from, and
 * nothing is stored until save writes it all back, updates the theme and closes the dialog.
 */
import { t } from "@/base/language/texts";
import { type AppTheme, VlLocalSettings } from "@/base/storage/vl-local-settings";
import { themeOfCompany } from "@/base/tenant/dark-mode";
import { postCounts } from "@/base/tenant/post-counts";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { Config } from "@/config";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";
import { dashboardChoices } from "../dashboard-choices";

interface ThemeOption {
  value: AppTheme;
  text: string;
  /** Without one of its own the app follows the system. */
  look?: "light" | "dark";
}

/** How the app looks to this person, on this device. */
export class AppearanceSettingsController extends DialogController {
  private readonly settings = inject(VlLocalSettings);
  private readonly tenant = inject(TenantConfigurationService);
  private readonly themeOfCompany = themeOfCompany(this.tenant.getTenantProperties());

  private readonly shown = dashboardChoices();
  readonly draft = {
    showsPosts: this.shown.showsPosts,
    showsOnlyNewPosts: this.shown.showsOnlyNewPosts,
    showsCalendar: this.shown.showsCalendar,
    showsChannels: this.shown.showsChannels,
    /** Empty for as many as the company has chosen. */
    count: String(this.settings.getDashboardArticleCount() ?? ""),
  };
  /**
   * The own choice comes first, then the company's, then "". An own "" stays, as ?? skips only
   * null and undefined.
   */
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
    // A company theme that is missing or not among the three counts as automatic.
    const ofCompany = themes.find(({ value }) => value === this.themeOfCompany) ?? automatic;
    const preselection = t("appearance.label.themeTenant", { themeTenant: ofCompany.text });
    // The entry for "" takes over the look of the company's theme: with DARK it has the look
    // "dark" and a text that names the dark theme.
    return [{ ...ofCompany, value: "", text: preselection }, ...themes];
  }

  /** Posts stand in pairs on wide screens. On a narrow one, the person may have chosen another number. */
  get counts(): { value: string; text: string }[] {
    const { desktop, mobile } = postCounts(this.tenant.getTenantProperties());
    const isNarrow = Config.ScreenDimensions.width <= 768;
    const defaultCount = isNarrow ? mobile : desktop;
    const stored = this.settings.getDashboardArticleCount();
    // A stored odd number stays on offer on a wide screen, or the present choice would be missing
    // from the list: a stored 3 gives 2, 3, 4, 6, and without it 2, 4, 6.
    const numbers = [1, 2, 3, 4, 5, 6].filter(
      (number) => isNarrow || number % 2 === 0 || number === stored,
    );
    return [
      { value: "", text: t("appearance.label.article_count_default", { defaultCount }) },
      ...numbers.map((number) => ({ value: String(number), text: String(number) })),
    ];
  }

  save(): void {
    const { draft, settings } = this;
    // Both answers are non-empty strings, so dashboardChoices can tell "shown by choice" from
    // "never chosen". After saving, the company's default for posts and calendar no longer
    // decides.
    const toHidden = (isShown: boolean) => (isShown ? "false_as_string" : "true_as_string");
    settings.setDashboardHideArticles(toHidden(draft.showsPosts));
    settings.setDashboardHideCalendar(toHidden(draft.showsCalendar));
    settings.setDashboardShowArticlesOnlyIfThereAreNewArticles(
      draft.showsPosts && draft.showsOnlyNewPosts,
    );
    settings.setDashboardHideChannels(!draft.showsChannels);
    // Number("") would be 0, which ?? in dashboardChoices would keep as a count. Undefined lets
    // the company's number through.
    settings.setDashboardArticleCount(draft.count ? Number(draft.count) : undefined);
    this.settings.setAppTheme(this.appTheme);
    this.tenant.theme.updateTheme(this.tenant.getTenantProperties());
    this.closeModal();
  }
}
