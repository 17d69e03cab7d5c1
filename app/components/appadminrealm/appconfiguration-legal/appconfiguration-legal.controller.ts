/*
 * Changes the legal switches and the legal texts of the company, each in its own way. The switches
 * are held in a draft that follows the tenant properties and is reset after each attempt to save.
 * The texts aren't kept here: they are loaded when a document is opened and handed to the editor,
 * together with functions that load them anew and save them.
 */
import { type LanguageContainer, VlLanguageService } from "@/base/language/vl-language.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { LegalTexts } from "@/base/tenant/tenant-data.service";
import { EditedSettings } from "@/common/administration/edited-settings";
import { saveCompany } from "@/common/administration/save-settings";
import { Controller } from "@/controller";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { LEGAL_SWITCHES, type LegalDocument } from "./legal-documents";

const NAME = "AppConfigurationLegalController";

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
    // Also reached after a failed save, which relies on saveCompany not throwing then.
    this.edited.reset();
  }

  async edit({ state, load, save }: LegalDocument): Promise<void> {
    const told = <T>(doing: string, answer: Promise<T>) =>
      inject(ServerErrorService).told(`${NAME}: Error ${doing} a legal document`, answer);
    // Of a document that nobody has written yet, there may be nothing in the answer.
    const loadTexts = async () => (await told("loading", load())) ?? {};
    // Here undefined means that loading has failed, since an answer without texts has already
    // become an empty record. The failure ends the method, while an unwritten document goes on to
    // the editor.
    const stored = await loadTexts().catch(() => undefined);
    if (!stored) return;
    // Gives the editor one language to start with. An empty record would offer none.
    const none = { [inject(VlLanguageService).getLanguage()]: "" };
    await inject(VlModalService).showEditRichText({
      name: `company/${state}`,
      texts: Object.keys(stored).length > 0 ? valuesOf(stored) : none,
      lastModifiedDates: eachOf(stored, ({ lastModified }) => lastModified),
      // Without the catch from above, so a failure reaches the editor and isn't mistaken for a
      // document without texts.
      loadPresent: async () => valuesOf(await loadTexts()),
      save: (texts) => told("saving", save(texts)),
    });
  }
}

const valuesOf = (texts: LegalTexts) => eachOf(texts, ({ value }) => value);

/**
 * Keeps the languages and takes one text from each: en with the value A gives en: A. An empty
 * record stays empty.
 */
function eachOf(texts: LegalTexts, pick: (text: LegalTexts[string]) => string): LanguageContainer {
  const entries = Object.entries(texts);
  return Object.fromEntries(entries.map(([language, text]) => [language, pick(text)]));
}
