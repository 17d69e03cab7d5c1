import { t, type TextKey } from "@/base/language/texts";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { UserService } from "@/base/session/user.service";
import { plain } from "@/base/storage/stored-entry";
import { isEqual } from "@/base/utils/is-equal";
import { PermissionService } from "@/common/security/permission.service";
import type { TaskContainer } from "@/common/tasks/task";
import {
  type NewTaskContainer,
  TaskContainersService,
  type TaskContainerWrapper,
} from "@/common/tasks/task-containers.service";
import { TasksCacheService } from "@/common/tasks/tasks-cache.service";
import { completeRestriction } from "@/common/users/restriction";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { VlPopupService } from "@/ui/popup/vl-popup.service";

type Result =
  TaskContainerWrapper | { taskContainerWrapper?: TaskContainerWrapper } | "task_container_deleted";

/** A list of tasks: its names, and who shares it. */
export class AddOrEditTaskContainerController extends DialogController<
  { taskContainer?: TaskContainer },
  Result
> {
  private readonly containers = inject(TaskContainersService);
  private readonly notifications = inject(NotificationFactory);
  private readonly popups = inject(VlPopupService);

  readonly id = this.parameters.taskContainer?.id;
  selectedLanguage: string = inject(VlLanguageService).getLanguage();
  container: NewTaskContainer = this.copyOrNew();
  isSaving = false;
  /** Somebody has tried to save it: what is missing shows. */
  wasSent = false;
  private readonly atFirst = structuredClone(plain(this.container));

  get languages(): string[] {
    return Object.keys(this.container.title);
  }

  get isTitleMissing(): boolean {
    return !this.container.title[this.selectedLanguage]?.trim();
  }

  override hasUnsavedChanges(): boolean {
    return !isEqual(plain(this.container), this.atFirst);
  }

  addLanguage(language: string): void {
    this.container.title[language] = "";
  }

  removeLanguage(language: string): void {
    delete this.container.title[language];
    delete this.container.description?.[language];
  }

  async save(): Promise<void> {
    this.wasSent = true;
    if (this.isSaving || this.isTitleMissing || (await this.lacksTitle())) return;
    const restrictions = [this.container.memberRestriction];
    const permissions = inject(PermissionService);
    if (!(await permissions.showReallySaveDialogWithRestrictionWarning({ restrictions }))) return;
    this.isSaving = true;
    this.notifications.showWithSpinner(t("common.notification.save_progress"));
    try {
      const container = plain(this.container);
      const result = this.id
        ? await this.containers.update({ ...this.parameters.taskContainer!, ...container })
        : { taskContainerWrapper: await this.containers.create(container) };
      this.closeModal(result);
      this.notifications.success(t("common.notification.save_success"));
    } catch {
      // The person has been told, and can try again.
    } finally {
      this.isSaving = false;
    }
  }

  async delete(): Promise<void> {
    const isSure = await this.popups.confirmDelete(
      t("add-or-edit-task-list.popup.title.delete"),
      t("add-or-edit-task-list.popup.body.delete"),
      t("common.button.yes_delete"),
    );
    if (!isSure) return;
    this.notifications.showWithSpinner();
    try {
      await this.containers.delete(this.id!);
      inject(TasksCacheService).refreshTasks();
      this.closeModal("task_container_deleted");
      this.notifications.success();
    } catch {
      // The person has been told.
    }
  }

  /** A name must be there in every language that the list has. */
  private async lacksTitle(): Promise<boolean> {
    const missing = this.languages.find((language) => !this.container.title[language]?.trim());
    if (!missing) return false;
    const language = t(`common.language.${missing}` as TextKey);
    await this.popups.alert(
      t("common.notification.title.form_not_valid_in_this_language", { language }),
      t("common.notification.body.form_not_valid_in_this_language"),
      t("common.button.ok_got_it"),
    );
    return true;
  }

  private copyOrNew(): NewTaskContainer {
    const { taskContainer } = this.parameters;
    if (!taskContainer) {
      const members = { userIds: [inject(UserService).getUserId()!], userGroupIds: [] };
      return {
        title: { [this.selectedLanguage]: "" },
        description: {},
        memberRestriction: members,
      };
    }
    const { title, description = {}, memberRestriction } = structuredClone(plain(taskContainer));
    return { title, description, memberRestriction: completeRestriction(memberRestriction) };
  }
}
