/*
 * Holds a draft of the directory settings of the company and writes it back on request. The draft
 * starts from the tenant properties at hand and follows later notices of them until the page ends.
 * The languages of the labels aren't stored on their own: they are the keys of the two label
 * records, plus the one that is being written in. Saving checks the draft, loads what is stored
 * now, lays the draft over it and sends the result.
 */
import { appEvents } from "@/base/events/app-events";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { EditedSettings } from "@/common/administration/edited-settings";
import { loadCompany, saveSettings } from "@/common/administration/save-settings";
import { Controller } from "@/controller";
import { inject } from "@/registry";
import { keepChanges } from "@/ui/forms/kept-changes";
import { loadUndisputed } from "@/ui/forms/laid-over";
import { EditedLanguages } from "@/ui/language/edited-languages";
import { askBeforeLeaving } from "@/ui/navigation/ask-before-leaving";
import { DIRECTORY_SETTINGS, directoryOf, toOauth2Settings } from "./directory-settings";

/** Connects the app with the directory in which the company keeps the accounts of its people. */
export class ActiveDirectoryController extends Controller {
  private readonly company = inject(TenantConfigurationService);
  /**
   * Fields are set in the order in which they are written: company has to come before this one,
   * and this one before kept, which takes it at once.
   */
  readonly edited = new EditedSettings(
    directoryOf(this.company.getTenantProperties()),
    DIRECTORY_SETTINGS,
  );
  readonly kept = keepChanges("company/active-directory", this.edited);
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
      appEvents.on("language:changed", ({ lang }) => {
        this.languages.current = lang;
      }),
    );
  }

  get isIncluded(): boolean {
    return Boolean(this.company.getTenantProperties().outboundAuthenticationLoginEnabled);
  }

  /** The one that is written in shows before it has a label. */
  get activeLanguages(): string[] {
    const { defaultLoginLabel, outboundLoginLabel } = this.edited.draft;
    // Spread last, this adds a key without moving one that is there: labels in en and de give en,
    // de, fr while fr is current.
    const current = { [this.languages.current]: "" };
    return Object.keys({ ...defaultLoginLabel, ...outboundLoginLabel, ...current });
  }

  addLanguage(language: string): void {
    // Those that show stay beside it.
    const { defaultLoginLabel } = this.edited.draft;
    // Only missing labels are filled, so written ones stay. One of the two records is enough, as
    // languages are taken from both.
    for (const one of [...this.activeLanguages, language]) defaultLoginLabel[one] ??= "";
  }

  async save(): Promise<void> {
    const { edited } = this;
    if (!edited.check()) return;
    const isSaved = await saveSettings(async () => {
      const load = async () => directoryOf(await loadCompany());
      const present = await loadUndisputed(edited, load);
      const changed = toOauth2Settings(edited.layOver(present), present);
      await edited.save(() => this.company.saveTenantOauth2Properties(changed));
    });
    // The secret is emptied again once it is stored. An empty one is sent as undefined, so the
    // next save leaves it out.
    if (isSaved) edited.follow({ ...edited.draft, clientSecret: "" });
  }
}
