/*
 * Lets a person assign the columns of an uploaded file to fields. The draft comes from
 * UserImportService by its id, changes go straight into that shared object, and next saves it
 * before step 3 opens.
 */
import { disableBackButton, warnOnReloadPage } from "@/base/utils/leave-page";
import { Controller } from "@/controller";
import { inject } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import type { EditedImport } from "../edited-import";
import type { ImportColumn } from "../import-column";
import { UserImportService } from "../user-import.service";

/** Says for each column of a file which field it is. */
export class UserImportStep2Controller extends Controller {
  private readonly navigation = inject(NavigationService);
  private readonly imports = inject(UserImportService);

  /**
   * Undefined until load is done, so the methods that use it with an exclamation mark may only be
   * called after that.
   */
  edited?: EditedImport;

  constructor(private readonly id: string) {
    super();
    this.untilEnd(warnOnReloadPage(), disableBackButton());
    void this.load();
  }

  back(): void {
    void this.navigation.navigate("app-admin.main.user-import-step-1");
  }

  onFieldChange(column: ImportColumn, value: string): void {
    // A value that belongs to no field leaves the column as it was.
    const field = this.edited!.fields.find((one) => one.value === value);
    if (field) column.assign(field);
  }

  async next(): Promise<void> {
    const { id } = this;
    // Saving fails on a wrongly written date or a draft changed elsewhere, and the service has
    // told the person by then.
    if (!(await this.imports.save(this.edited!)) || this.hasEnded) return;
    await this.navigation.navigate("app-admin.main.user-import-step-3", { id });
  }

  private async load(): Promise<void> {
    this.edited = await this.imports.resume(this.id);
    if (!this.edited && !this.hasEnded) this.imports.showList();
  }
}
