/*
 * Creates, changes or deletes a list of tasks by way of a draft. Whether a list was passed in
 * decides between creating and changing, and stays fixed while the dialog is open. The inherited
 * `save` relies on `mayBeSaved` and `write`; for an existing list the latter lays the edits over a
 * freshly loaded copy, so that changes made by others meanwhile survive.
 */
import { appEvents } from "@/base/events/app-events";
import { t, tMarkup } from "@/base/language/texts";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { EditedRecord } from "@/base/records/edited-record";
import { UserService } from "@/base/session/user.service";
import { plain } from "@/base/storage/stored-entry";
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
import { keepChanges } from "@/ui/forms/kept-changes";
import { laidOver } from "@/ui/forms/laid-over";
import { EditedLanguages } from "@/ui/language/edited-languages";
import { RecordDialogController } from "@/ui/modal/record-dialog";

/** Administrators also save lists in which they are no members: those have no wrapper. */
type Result = { taskContainerWrapper?: TaskContainerWrapper } | "task_container_deleted";

/** A list of tasks: its names, and who shares it. */
export class AddOrEditTaskContainerController extends RecordDialogController<
  { taskContainer?: TaskContainer },
  Result
> {
  private readonly containers = inject(TaskContainersService);

  /**
   * The fields below depend on it, so it must come first. It is undefined for a new list.
   */
  private readonly stored = this.parameters.taskContainer;
  readonly isNew = !this.stored;
  /**
   * Covers only names, descriptions and members. Id and position stay out of the draft and come
   * from the loaded list when saving.
   */
  readonly edited = new EditedRecord(this.stored ? settingsOf(plain(this.stored)) : newContainer());
  /**
   * The key tells the drafts apart: list "c1" is kept under "task list/c1", while new lists share
   * "task list/new".
   */
  readonly kept = keepChanges(`task list/${this.stored?.id ?? "new"}`, this.edited);
  readonly draft = this.edited.draft;
  /**
   * Passed as a function, so the texts are read from the draft when they are needed.
   */
  readonly languages = new EditedLanguages(() => [this.draft.title, this.draft.description]);

  constructor(
    parameters: { taskContainer?: TaskContainer },
    closeModal: (result?: Result) => void,
  ) {
    super(parameters, closeModal);
    this.untilEnd(
      appEvents.on("task-containers:gone", ({ ids }) => {
        const isGone = ids.includes(this.stored?.id ?? "");
        // Somebody with unsaved input keeps the dialog, even though the list is gone.
        if (isGone && !this.edited.hasChanges) this.closeModal("task_container_deleted");
      }),
    );
  }

  async delete(): Promise<void> {
    await this.deleteWith(
      t("add-or-edit-task-list.popup.title.delete"),
      tMarkup("add-or-edit-task-list.popup.body.delete"),
      async () => {
        // Needs a stored list; for a new one `stored` is undefined and this would throw.
        await this.containers.delete(this.stored!.id);
        // Follows the awaited deletion, as an earlier refresh could still bring tasks of the list.
        inject(TasksCacheService).refreshTasks();
      },
      "task_container_deleted",
    );
  }

  /**
   * Missing translations stop the save before the question about the restriction is asked.
   */
  protected async mayBeSaved(): Promise<boolean> {
    if (!(await this.languages.areComplete())) return false;
    const restrictions = [this.draft.memberRestriction];
    return inject(PermissionService).showReallySaveDialogWithRestrictionWarning({ restrictions });
  }

  protected async write(): Promise<Result> {
    const { stored } = this;
    if (!stored) return { taskContainerWrapper: await this.containers.create(plain(this.draft)) };
    // If the title was edited from "Kitchen" to "Canteen" while somebody else added member "b",
    // the result has both the new title and "b".
    const changed = await laidOver(this.edited, () => this.containers.loadPresent(stored.id));
    return { taskContainerWrapper: await this.containers.update(changed) };
  }
}

/**
 * A missing description becomes an empty object, so the language handling has something to work
 * on. The restriction is copied before it is completed, which leaves the stored one untouched.
 */
function settingsOf({
  title,
  description = {},
  memberRestriction,
}: TaskContainer): NewTaskContainer {
  return { title, description, memberRestriction: completeRestriction({ ...memberRestriction }) };
}

/**
 * Starts with one empty title in the current language, and with the current user as the only
 * member. This presumes that somebody is signed in.
 */
function newContainer(): NewTaskContainer {
  return {
    title: { [inject(VlLanguageService).getLanguage()]: "" },
    description: {},
    memberRestriction: { userIds: [inject(UserService).getUserId()!], userGroupIds: [] },
  };
}
