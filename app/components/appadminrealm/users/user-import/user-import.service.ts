import { t, type TextKey } from "@/base/language/texts";
import { says } from "@/base/records/says";
import { createOnce } from "@/base/requests/create-once";
import { afterSignOut } from "@/base/session/sign-out";
import type { ImportFieldDefinition, UserImport } from "@/common/users/user-import";
import { inject } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { readSpreadsheet, UnreadableSpreadsheet } from "@/ui/spreadsheets/read-spreadsheet";
import { EditedImport } from "./edited-import";
import { loadImportFields } from "./import-fields";
import { type ImportRequest, UserImportDataService } from "./user-import-data.service";

const NAME = "UserImportService";

/** Why a file can't be read, and what to do. */
const WORDS: Record<UnreadableSpreadsheet["problem"], [title: TextKey, body: TextKey]> = {
  protected: [
    "users.popup.title.error_import_file_is_password_protected",
    "users.popup.body.error_import_file_is_password_protected",
  ],
  old: ["users.popup.title.error_reading_import_file", "users.popup.body.error_old_import_file"],
  "too large": [
    "common.notification.title.error.file_too_large",
    "common.notification.body.error.file_too_large",
  ],
  empty: [
    "users.popup.title.error_reading_import_file",
    "users.popup.body.error_empty_import_file",
  ],
  damaged: [
    "users.popup.title.error_reading_import_file",
    "users.popup.body.error_reading_import_file",
  ],
};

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
    afterSignOut(() => this.forget());
  }

  forget(): void {
    this.edited = undefined;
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
      const draft = await this.create(await edited.toRequest());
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

  /** Goes on with a draft. Whoever comes back to one that has run gets nothing, and does not start it again. */
  async resume(id: string): Promise<EditedImport | undefined> {
    if (this.edited && this.edited.id === id) return this.edited;
    try {
      const [draft, fields] = await Promise.all([
        id ? this.loadDraft(id) : undefined,
        loadImportFields(),
      ]);
      return (this.edited = draft && EditedImport.fromServer(draft, fields));
    } catch (error) {
      this.serverErrors.report(error, `${NAME}: Error loading import meta data`);
      return undefined;
    }
  }

  showList(): void {
    void inject(NavigationService).navigate("app-admin.main.user-import", {}, true);
  }

  /** Answers whether the back end has what was assigned. */
  save(edited: EditedImport): Promise<boolean> {
    if (this.hasWrongDate(edited)) return Promise.resolve(false);
    return this.changeDraft("updating import meta data", async () => {
      if (!(await this.loadDraft(edited.id!))) return false;
      await this.data.updateUserImportMetaData(edited.id!, await edited.toRequest());
      return true;
    });
  }

  /** Runs what was shown, and nothing else. Answers whether it runs now. */
  async start(edited: EditedImport, invitesUsers: boolean): Promise<boolean> {
    const id = edited.id!;
    const isStarted = await this.changeDraft("starting import", async () => {
      const draft = await this.loadDraft(id);
      if (!draft || !EditedImport.fromServer(draft, edited.fields).isAssignedAs(edited)) {
        return false;
      }
      await this.data.processImport(id, invitesUsers ? "RUN_AND_INVITE" : "RUN");
      return true;
    });
    if (!isStarted) return false;
    this.forget();
    this.notifications.success();
    return true;
  }

  /**
   * Another administrator may have changed, started or deleted it, or a start has arrived whose answer was
   * lost. Then the work answers false, and the list shows how things are.
   */
  private async changeDraft(what: string, work: () => Promise<boolean>): Promise<boolean> {
    this.notifications.showWithSpinner();
    try {
      const isDone = await this.serverErrors.told(`${NAME}: Error ${what}`, work());
      this.notifications.hide();
      if (isDone) return true;
    } catch {
      return false;
    }
    this.forget();
    void this.notifications.error(
      t("users.popup.body.import_changed_meanwhile"),
      t("users.popup.title.import_changed_meanwhile"),
    );
    this.showList();
    return false;
  }

  private async loadDraft(id: string): Promise<UserImport | undefined> {
    try {
      const found = await this.data.loadUserImport(id);
      return found.state === "DRAFT" ? found : undefined;
    } catch (error) {
      if (this.serverErrors.notFound(error)) return undefined;
      throw error;
    }
  }

  /** Whoever chooses the same file again after a lost answer goes on with the draft that has arrived. */
  private async create(request: ImportRequest): Promise<UserImport> {
    const { filename } = request;
    const loadDrafts = async () => {
      const imports = await this.data.loadUserImports();
      return imports.filter((one) => one.state === "DRAFT" && one.filename === filename);
    };
    return createOnce<UserImport>({
      place: "user imports",
      // What is remembered of an attempt names nobody who stands in the file.
      wanted: { filename },
      id: "id",
      known: await loadDrafts(),
      load: async () => {
        const drafts = await loadDrafts();
        const whole = await Promise.all(drafts.map(({ id }) => this.data.loadUserImport(id)));
        return whole.filter((draft) => says(draft, request));
      },
      create: () => this.data.createUserImportMetaData(request),
    });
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
    const [title, body] = WORDS[problem];
    void this.notifications.error(t(body), t(title));
  }
}
