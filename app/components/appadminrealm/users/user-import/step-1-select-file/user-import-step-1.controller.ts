import { openFileChooser } from "@/common/files/file-chooser";
import { Controller } from "@/controller";
import { inject } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { UserImportService } from "../user-import.service";

/** Whoever selects one of the old workbooks hears how to make a new one of it. */
const TYPES = [".xlsx", ".xls", ".csv", "text/csv"];

/** Takes the file. With the id of an earlier import, its columns mean what they meant then. */
export class UserImportStep1Controller extends Controller {
  private readonly navigation = inject(NavigationService);

  constructor(private readonly earlierId?: string) {
    super();
  }

  back(): void {
    void this.navigation.navigate("app-admin.main.user-import");
  }

  async select(): Promise<void> {
    await this.browserUpload(await openFileChooser({}, TYPES));
  }

  async browserUpload([file]: readonly File[]): Promise<void> {
    if (!file) return;
    const id = await inject(UserImportService).begin(file, this.earlierId);
    if (id && !this.hasEnded) {
      await this.navigation.navigate("app-admin.main.user-import-step-2", { id });
    }
  }
}
