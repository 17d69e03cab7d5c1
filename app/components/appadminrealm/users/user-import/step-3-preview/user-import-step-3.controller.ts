/*
 * Shows the first rows as they will be imported, and starts the import once the person has
 * confirmed. The data is the object that UserImportService holds for this id, or the stored draft
 * after a reload. Whether the stored draft still fits what was shown is checked by the service at
 * the start, not here.
 */
import { t, tMarkup } from "@/base/language/texts";
import { disableBackButton, warnOnReloadPage } from "@/base/utils/leave-page";
import { Controller } from "@/controller";
import { inject } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import type { EditedImport } from "../edited-import";
import { UserImportService } from "../user-import.service";

/** So many rows say whether it is right. */
const SHOWN_ROWS = 49;

/** Shows what will be there, before it is. */
export class UserImportStep3Controller extends Controller {
  private readonly navigation = inject(NavigationService);
  private readonly imports = inject(UserImportService);

  edited?: EditedImport;
  inviteUsers = false;

  constructor(private readonly id: string) {
    super();
    this.untilEnd(warnOnReloadPage(), disableBackButton());
    void this.load();
  }

  /**
   * The names of the fields, and below them the first rows. Of two columns for one field the last counts
   * that says something: empty cells are not sent.
   */
  get preview(): { names: string[]; rows: string[][] } {
    // Empty while the draft is still loading, which gives a preview without names and rows.
    const imported = this.edited?.columns.filter(({ isImported }) => isImported) ?? [];
    const names = [...new Set(imported.map(({ field }) => field.description))];
    // One group of columns for each name, in the order in which the names first appear.
    const columns = names.map((name) => imported.filter(({ field }) => field.description === name));
    const count = this.edited?.countRows ?? 0;
    // With "Ann" and an empty cell for one field the row shows "Ann"; with "Ann" and "Bea" it
    // shows "Bea".
    const rows = Array.from({ length: Math.min(count, SHOWN_ROWS) }, (_, row) =>
      columns.map((same) => same.findLast(({ cells }) => cells[row])?.previewOf(row) ?? ""),
    );
    // Of 120 rows, 49 are shown and one of dots follows; 49 rows are shown without it.
    if (count > SHOWN_ROWS) rows.push(names.map(() => "..."));
    return { names, rows };
  }

  back(): void {
    void this.navigation.navigate("app-admin.main.user-import-step-2", { id: this.id });
  }

  async importNow(): Promise<void> {
    const isSure = await inject(VlPopupService).confirm(
      t("users.popup.title.start_import_now"),
      tMarkup("users.popup.body.start_import_now"),
      t("common.button.yes_import"),
    );
    if (!isSure || !(await this.imports.start(this.edited!, this.inviteUsers))) return;
    if (!this.hasEnded) await this.navigation.navigate("app-admin.main.user-import");
  }

  private async load(): Promise<void> {
    this.edited = await this.imports.resume(this.id);
    // Nothing to resume means the list is shown, unless the person has left this step while it was
    // loading.
    if (!this.edited && !this.hasEnded) this.imports.showList();
  }
}
