import { type LanguageContainer, VlLanguageService } from "@/base/language/vl-language.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { LegalTexts } from "@/base/tenant/tenant-data.service";
import { EditedSettings } from "@/common/administration/edited-settings";
import { saveCompany, saveSettings } from "@/common/administration/save-settings";
import { Controller } from "@/controller";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { LEGAL_SWITCHES, type LegalDocument } from "./legal-documents";

/** The legal texts of the company, and how people agree to them. Each change is saved at once. */
export class AppConfigurationLegalController extends Controller {
  private readonly company = inject(TenantConfigurationService);
  readonly edited = new EditedSettings(this.company.getTenantProperties(), LEGAL_SWITCHES);

  constructor() {
    super();
    this.untilEnd(
      this.company.getAndNotifyTenantProperties((present) => this.edited.follow(present)),
    );
  }

  /** What could not be saved is turned back. */
  async saveSwitches(): Promise<void> {
    await saveCompany(this.edited);
    this.edited.reset();
  }

  async edit({ load, save }: LegalDocument): Promise<void> {
    const failure = "AppConfigurationLegalController: Error loading a legal document";
    const loading = inject(ServerErrorService).told(failure, load());
    // Of a document that nobody has written yet, there may be nothing in the answer.
    const stored = await loading.then(
      (texts) => texts ?? {},
      () => undefined,
    );
    if (!stored) return;
    let texts = eachOf(stored, ({ value }) => value);
    if (Object.keys(texts).length === 0) texts = { [inject(VlLanguageService).getLanguage()]: "" };
    let isSaved = false;
    // Nobody writes a long text twice: after a failure it is there again.
    while (!isSaved) {
      const result = await inject(VlModalService).showEditRichText({
        oldContentLanguages: texts,
        lastModifiedDates: eachOf(stored, ({ lastModified }) => lastModified),
        doneButtonTranslationKey: "common.button.save",
      });
      if (!result?.contentLanguages) return;
      texts = result.contentLanguages;
      isSaved = await saveSettings(() => save(texts));
    }
  }
}

function eachOf(texts: LegalTexts, pick: (text: LegalTexts[string]) => string): LanguageContainer {
  const entries = Object.entries(texts);
  return Object.fromEntries(entries.map(([language, text]) => [language, pick(text)]));
}
