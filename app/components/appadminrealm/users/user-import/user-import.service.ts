import { appEvents } from "@/base/events/app-events";
import { t } from "@/base/language/texts";
import type { ImportFieldDefinition } from "@/common/users/user-import";
import { inject } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { readSpreadsheet, UnreadableSpreadsheet } from "@/ui/spreadsheets/read-spreadsheet";
import { EditedImport } from "./edited-import";
import { loadImportFields } from "./import-fields";
import { UserImportDataService } from "./user-import-data.service";

const NAME = "UserImportService";

/**
 * Takes a file through its steps. Names and numbers of people stand in no address, and in no store of
 * the browser: the steps hand on an id, and whoever comes back after a reload has the rest from the back
 * end.
 */
export class UserImportService {
  private readonly data = inject(UserImportDataService);
  private readonly notifications = inject(NotificationFactory);
  private readonly serverErrors = inject(ServerErrorService);
  private edited?: EditedImport;

  constructor() {
    appEvents.on("user:signout", () => (this.edited = undefined));
  }

  /** Answers the id of the draft, or nothing when the person has been told why there is none. */
  async begin(file: File, earlierId?: string): Promise<string | undefined> {
    this.notifications.showWithSpinner();
    try {
      const [sheet, fields, earlier] = await Promise.all([
        readSpreadsheet(file),
        loadImportFields(),
        earlierId ? this.definitionsOf(earlierId) : undefined,
      ]);
      const edited = EditedImport.fromSheet(file.name, sheet, fields, earlier);
      if (this.hasWrongDate(edited)) return undefined;
      const draft = await this.data.createUserImportMetaData(await edited.toRequest());
      edited.id = draft.id;
      this.edited = edited;
      this.notifications.hide();
      return draft.id;
    } catch (error) {
      this.notifications.hide();
      if (error instanceof UnreadableSpreadsheet) this.tellUnreadable(error);
      else this.serverErrors.report(error, `${NAME}: Error creating import meta data`);
      return undefined;
    }
  }

  /** Goes on with a draft. Where there is none, it leads back to the list. */
  async resume(id: string): Promise<EditedImport | undefined> {
    if (this.edited && this.edited.id === id) return this.edited;
    try {
      const [draft, fields] = await Promise.all([
        id ? this.data.loadUserImport(id) : undefined,
        loadImportFields(),
      ]);
      // Whoever comes back to one that has run does not start it again.
      if (draft?.state === "DRAFT") {
        return (this.edited = EditedImport.fromServer(draft, fields));
      }
    } catch (error) {
      this.serverErrors.report(error, `${NAME}: Error loading import meta data`);
    }
    void inject(NavigationService).navigate("app-admin.main.user-import", {}, true);
    return undefined;
  }

  /** Answers whether the back end has what was assigned. */
  async save(edited: EditedImport): Promise<boolean> {
    if (this.hasWrongDate(edited)) return false;
    this.notifications.showWithSpinner();
    const request = await edited.toRequest();
    const saving = this.data.updateUserImportMetaData(edited.id!, request);
    if (!(await this.isDone("updating import meta data", saving))) return false;
    this.notifications.hide();
    return true;
  }

  /** Answers whether it runs now. */
  async start(id: string, invitesUsers: boolean): Promise<boolean> {
    this.notifications.showWithSpinner();
    const starting = this.data.processImport(id, invitesUsers ? "RUN_AND_INVITE" : "RUN");
    if (!(await this.isDone("starting import", starting))) return false;
    this.edited = undefined;
    this.notifications.success();
    return true;
  }

  private async definitionsOf(id: string): Promise<ImportFieldDefinition[]> {
    return (await this.data.loadUserImport(id)).definitions;
  }

  /** The back end takes no other form, and would refuse each row. */
  private hasWrongDate(edited: EditedImport): boolean {
    if (!edited.wrongDate) return false;
    void this.notifications.error(
      t("users.popup.body.error_date_format"),
      t("users.popup.title.error_date_format"),
    );
    return true;
  }

  private tellUnreadable({ problem }: UnreadableSpreadsheet): void {
    if (problem === "protected") {
      void this.notifications.error(
        t("users.popup.body.error_import_file_is_password_protected"),
        t("users.popup.title.error_import_file_is_password_protected"),
      );
    } else if (problem === "too large") {
      void this.notifications.error(
        t("common.notification.body.error.file_too_large"),
        t("common.notification.title.error.file_too_large"),
      );
    } else {
      void this.notifications.error(
        t("users.popup.body.error_reading_import_file"),
        t("users.popup.title.error_reading_import_file"),
      );
    }
  }

  /** Where it is not, the person has been told. */
  private isDone(what: string, work: Promise<unknown>): Promise<boolean> {
    return this.serverErrors.told(`${NAME}: Error ${what}`, work).then(
      () => true,
      () => false,
    );
  }
}
