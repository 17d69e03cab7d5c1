import { VlLanguageService } from "@/base/language/vl-language.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { EditedSettings } from "@/common/administration/edited-settings";
import { loadCompany, saveSettings } from "@/common/administration/save-settings";
import { Controller } from "@/controller";
import { inject } from "@/registry";
import { EditedLanguages } from "@/ui/language/edited-languages";
import { askBeforeLeaving } from "@/ui/navigation/ask-before-leaving";
import { DIRECTORY_SETTINGS, directoryOf, toOauth2Settings } from "./directory-settings";

/** Connects the app with the directory in which the company keeps the accounts of its people. */
export class ActiveDirectoryController extends Controller {
  private readonly company = inject(TenantConfigurationService);
  readonly edited = new EditedSettings(
    directoryOf(this.company.getTenantProperties()),
    DIRECTORY_SETTINGS,
  );
  readonly languages = new EditedLanguages(() => [
    this.edited.draft.defaultLoginLabel,
    this.edited.draft.outboundLoginLabel,
  ]);

  constructor() {
    super();
    askBeforeLeaving(this.edited);
    this.untilEnd(
      this.company.getAndNotifyTenantProperties((present) =>
        this.edited.follow(directoryOf(present)),
      ),
    );
  }

  get isIncluded(): boolean {
    return Boolean(this.company.getTenantProperties().outboundAuthenticationLoginEnabled);
  }

  /** Without any label yet, those of the app's language can be written at once. */
  get activeLanguages(): string[] {
    const { all } = this.languages;
    return all.length > 0 ? all : [inject(VlLanguageService).getLanguage()];
  }

  async save(): Promise<void> {
    const { edited } = this;
    if (!edited.check()) return;
    const isSaved = await saveSettings(async () => {
      const present = directoryOf(await loadCompany());
      await edited.save(() =>
        this.company.saveTenantOauth2Properties(toOauth2Settings(edited.layOver(present))),
      );
    });
    if (isSaved) edited.follow({ ...edited.draft, clientSecret: "" });
  }
}
