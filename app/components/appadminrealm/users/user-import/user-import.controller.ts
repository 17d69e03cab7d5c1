/*
 * Lists the user imports and offers what can be done with each of them. The list is loaded on
 * entering and again at a fixed interval until the page is left; inviting, cancelling and deleting
 * load it once more after success. The state of an import decides which actions its menu offers.
 * Each of these three asks for confirmation, shows a spinner, and reports a failure through the
 * shared isDone, after which nothing further happens.
 */
import {
  mdiCloseCircleOutline,
  mdiContentCopy,
  mdiPencilOutline,
  mdiSend,
  mdiTrashCanOutline,
  mdiTrayArrowDown,
} from "@quasar/extras/mdi-v7";
import { t, tMarkup, type TextKey } from "@/base/language/texts";
import { LatestQuestion } from "@/base/requests/latest-question";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { succeeds } from "@/base/utils/succeeds";
import type { UserImport } from "@/common/users/user-import";
import { Controller } from "@/controller";
import { inject } from "@/registry";
import { VlActionSheetService } from "@/ui/action-sheet/vl-action-sheet.service";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { UserExportService } from "../user-export/user-export.service";
import { UserImportDataService } from "./user-import-data.service";
import { UserImportService } from "./user-import.service";

/**
 * So many are shown at first, and so many more with each showMore.
 */
const ROWS = 50;
/**
 * In milliseconds, so ten seconds.
 */
const REFRESH_PERIOD = 10_000;

interface ImportEntry {
  text: TextKey;
  icon: string;
  /**
   * Entries for which this is false are left out of the menu, not shown as disabled.
   */
  isOffered: boolean;
  isNegative?: boolean;
  onTap: () => void;
}

/** All imports of the company: how far they are, and what came of them. */
export class UserImportController extends Controller {
  private readonly data = inject(UserImportDataService);
  private readonly navigation = inject(NavigationService);
  private readonly notifications = inject(NotificationFactory);
  private readonly popups = inject(VlPopupService);
  private readonly serverErrors = inject(ServerErrorService);

  /**
   * Loads from the interval and those after an action go through this one object, as they may
   * overlap.
   */
  readonly loading = new LatestQuestion();
  /**
   * Undefined until the first answer, which differs from an empty list of imports.
   */
  private all?: UserImport[];
  private importListLimit = ROWS;
  private endRefreshing?: () => void;

  override beforeEnter(): void {
    void this.load();
    const update = inject(VlUpdateService);
    // The function that comes back ends the interval. It has to be kept for beforeLeave, or
    // loading would go on after the page is left.
    this.endRefreshing = update.onInterval(() => void this.load(), REFRESH_PERIOD);
  }

  override beforeLeave(): void {
    this.endRefreshing?.();
    this.loading.drop();
  }

  /** The newest first. */
  get imports(): UserImport[] | undefined {
    // Only the view is cut, so showMore needs no request. The limit outlasts a refresh: after one
    // showMore, 100 stay visible.
    return this.all?.slice(0, this.importListLimit);
  }

  get hasMore(): boolean {
    return (this.all?.length ?? 0) > this.importListLimit;
  }

  showMore(): void {
    this.importListLimit += ROWS;
  }

  async load(): Promise<void> {
    const imports = await this.loading.ask(() => this.data.loadUserImports());
    // Without an answer to use, the list shown so far stays.
    if (!imports) return;
    const timeOf = ({ lastModified }: UserImport) => new Date(lastModified).getTime();
    // Sorted by the last change, not by creation, so a draft that was edited just now moves to the
    // top.
    this.all = imports.toSorted((a, b) => timeOf(b) - timeOf(a));
  }

  begin(): void {
    void this.navigation.navigateInAppAdminRealm("app-admin.main.user-import-step-1");
  }

  async showImportActionSheet(one: UserImport, event: Event): Promise<void> {
    const buttons = this.entriesOf(one)
      .filter(({ isOffered }) => isOffered)
      .map(({ text, icon, isNegative, onTap }) => ({ text: t(text), icon, isNegative, onTap }));
    await inject(VlActionSheetService).show({ buttons }, event);
  }

  private entriesOf({ id, state }: UserImport): ImportEntry[] {
    // The states are compared in part by their beginning: DONE_RUN_WITHOUT_INVITATION counts as
    // DONE and gets the report, and it alone gets the invitation as well.
    return [
      {
        text: "users.label.continue_import",
        icon: mdiPencilOutline,
        isOffered: state === "DRAFT",
        onTap: () => this.continueDraft(id),
      },
      {
        text: "users.label.download_import_report",
        icon: mdiTrayArrowDown,
        isOffered: state.startsWith("DONE") || state === "CANCEL",
        onTap: () => void this.downloadReport(id),
      },
      {
        text: "users.label.invite_created_users",
        icon: mdiSend,
        isOffered: state === "DONE_RUN_WITHOUT_INVITATION",
        onTap: () => void this.inviteCreated(id),
      },
      {
        text: "users.label.copy_configuration_for_new_import",
        icon: mdiContentCopy,
        isOffered: true,
        // Step 1 gets the id of this import and takes over its definitions for the new file; this
        // import itself is not changed.
        onTap: () => void this.navigation.navigate("app-admin.main.user-import-step-1", { id }),
      },
      {
        text: "users.label.cancel_import",
        icon: mdiCloseCircleOutline,
        isOffered: state.startsWith("RUN"),
        isNegative: true,
        onTap: () => void this.cancel(id),
      },
      {
        text: "users.label.delete_import",
        icon: mdiTrashCanOutline,
        isOffered: true,
        isNegative: true,
        onTap: () => void this.delete(id),
      },
    ];
  }

  /** As it is stored: another administrator may have gone on with it since. */
  private continueDraft(id: string): void {
    // Must come before navigating: resume would otherwise hand out the object it still holds for
    // this id instead of loading the draft.
    inject(UserImportService).forget();
    void this.navigation.navigate("app-admin.main.user-import-step-2", { id });
  }

  private async downloadReport(id: string): Promise<void> {
    const report = async () =>
      inject(UserExportService).generateReportFile(await this.data.loadUserImport(id));
    this.notifications.showWithSpinner();
    if (await this.isDone("loading import for report", report())) this.notifications.hide();
  }

  private async inviteCreated(id: string): Promise<void> {
    const isSure = await this.popups.confirm(
      t("users.popup.title.invite_import_users"),
      t("users.popup.body.invite_import_users"),
      t("common.button.yes_invite"),
    );
    if (!isSure) return;
    this.notifications.showWithSpinner();
    // The same call that starts an import, with another action.
    if (!(await this.isDone("inviting users", this.data.processImport(id, "INVITE")))) return;
    this.notifications.success();
    await this.load();
  }

  private async cancel(id: string): Promise<void> {
    const isSure = await this.popups.confirm(
      t("users.popup.title.cancel_import"),
      t("users.popup.body.cancel_import"),
      t("common.button.yes_cancel"),
    );
    if (!isSure) return;
    this.notifications.showWithSpinner();
    let isTooLate = false;
    // A conflict means the import ended before it could be cancelled. It is caught here, before
    // isDone sees it, so that it leads to the warning below and not to an error message. Other
    // errors are thrown again for isDone to tell.
    const cancelling = this.data.processImport(id, "CANCEL").catch((error: unknown) => {
      isTooLate = this.serverErrors.conflict(error);
      if (!isTooLate) throw error;
    });
    if (!(await this.isDone("canceling import", cancelling))) return;
    if (isTooLate) {
      this.notifications.warning(
        t("users.notification.body.can_not_cancel_import_already_done"),
        t("users.notification.title.can_not_cancel_import_already_done"),
      );
    } else this.notifications.success();
    // Also after the warning, since the state on the page is out of date then.
    await this.load();
  }

  private async delete(id: string): Promise<void> {
    const isSure = await this.popups.confirmDelete(
      t("users.popup.title.delete_import"),
      tMarkup("users.popup.body.delete_import"),
      t("common.button.yes_delete"),
    );
    if (!isSure) return;
    this.notifications.showWithSpinner(t("common.notification.delete_progress"));
    const deleting = this.data.deleteUserImport(id);
    if (!(await this.isDone("deleting import meta data", deleting))) return;
    this.notifications.success(t("common.notification.delete_success"));
    await this.load();
  }

  /** Where it is not, the person has been told. */
  private async isDone(what: string, work: Promise<unknown>): Promise<boolean> {
    // Turns the outcome into a boolean, so callers need no try and simply stop on false.
    return succeeds(this.serverErrors.told(`UserImportController: Error ${what}`, work));
  }
}
