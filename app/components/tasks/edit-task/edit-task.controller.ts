import { appEvents } from "@/base/events/app-events";
import { t } from "@/base/language/texts";
import { warnOnReloadPage } from "@/base/utils/leave-page";
import { succeeds } from "@/base/utils/succeeds";
import { BadgeResetService } from "@/common/badges/badge-reset.service";
import { DraftsService } from "@/common/composer/drafts.service";
import { TaskDraft } from "@/common/tasks/editor/task-draft";
import { deleteTask } from "@/common/tasks/entry/task-menu";
import { standardReminder } from "@/common/tasks/options/reminders";
import type { EditableTask, TaskHistoryEntry } from "@/common/tasks/task";
import { TaskChangesService } from "@/common/tasks/task-changes.service";
import { newsOf, type TaskNews } from "@/common/tasks/task-news";
import type { TaskWrapper } from "@/common/tasks/task-wrapper";
import { TasksCacheService } from "@/common/tasks/tasks-cache.service";
import type { Restriction } from "@/common/users/restriction";
import { VibrateService } from "@/device/vibrate.service";
import { derived } from "@/live";
import { inject } from "@/registry";
import { VlActionSheetService } from "@/ui/action-sheet/vl-action-sheet.service";
import { DialogController } from "@/ui/modal/dialog";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { isHidden } from "./describe-changes";

interface Parameters {
  /** Without one, a new task is written. */
  taskWrapper?: TaskWrapper;
  containerId?: string;
  taskDueDate?: string;
  taskTitle?: string;
  taskDescription?: string;
  /** The members of a group, who may all be given the new task. */
  optionalAssigneeRestriction?: Restriction;
  /** What says that the task is saved leads to the tasks. */
  showJumpToTasksLink?: boolean;
  showHistoryDetails?: boolean;
  showCommentTextArea?: boolean;
}

/** "task_removed_himself": the person does not see the task any more. */
type Result = TaskWrapper | "task_deleted" | "task_removed_himself";

/** One task in full. Words are saved by a button, all else at once. */
export class EditTaskController extends DialogController<Parameters, Result> {
  private readonly changes = inject(TaskChangesService);
  private readonly notifications = inject(NotificationFactory);

  wrapper?: TaskWrapper = this.parameters.taskWrapper;
  private readonly edited: TaskDraft;
  private isWriting = false;
  /** What is being written: the new task, or the words of one that is there. */
  readonly draft = derived(() =>
    this.isNew || this.isWriting || this.edited.hasChanges ? this.edited : undefined,
  );
  /** As it was when the dialog opened. */
  news: TaskNews = { texts: [], entryIds: [] };
  showsDetails = Boolean(this.parameters.showHistoryDetails);
  groupMembers = this.parameters.optionalAssigneeRestriction;
  readonly beginsWithComment = Boolean(this.parameters.showCommentTextArea);
  /** The editor tells a moment later what is being written. The view has it say so now. */
  takeText = () => {};

  constructor(parameters: Parameters, closeModal: (result?: Result) => void) {
    super(parameters, closeModal);
    this.untilEnd(
      warnOnReloadPage(),
      appEvents.on("task-containers:gone", ({ ids }) => this.leaveLists(ids)),
    );
    const { containerId = "", taskTitle = "" } = parameters;
    const name = this.wrapper
      ? `task/${this.wrapper.task.id}`
      : `new-task/${containerId}/${taskTitle}`;
    this.edited = new TaskDraft(name, this.wrapper, this.preset);
    this.untilEnd(() => this.edited.end());
    if (this.wrapper) this.begin(this.wrapper);
  }

  get isNew(): boolean {
    return !this.wrapper;
  }

  /** The newest first. Without details, the comments. */
  get history(): TaskHistoryEntry[] {
    const { historyEntries = [], comments = [] } = this.wrapper?.task ?? {};
    const hasComment = ({ commentId }: TaskHistoryEntry) =>
      comments.some(({ id }) => id === commentId);
    return historyEntries
      .filter((entry) => !isHidden(entry) && (this.showsDetails || hasComment(entry)))
      .toReversed();
  }

  override hasUnsavedChanges(): boolean {
    this.takeText();
    return this.edited.hasChanges;
  }

  override async cancel(): Promise<void> {
    if (!this.hasUnsavedChanges()) this.closeModal(this.wrapper);
    else await super.cancel();
  }

  /** Of a new task, only once it is there. Answers whether it is saved; if not, the person has been told. */
  async change(changes: EditableTask, losesSight = false): Promise<boolean> {
    if (!this.wrapper) {
      this.draft!.change(changes);
      return true;
    }
    try {
      this.wrapper = await this.changes.updateTask(this.wrapper, changes);
    } catch {
      return false;
    }
    if (losesSight) {
      inject(TasksCacheService).remove(this.wrapper.task.id);
      this.closeModal("task_removed_himself");
    }
    return true;
  }

  edit(): void {
    if (!this.draft) this.edited.open(this.wrapper!);
    this.isWriting = true;
  }

  async add(): Promise<void> {
    this.takeText();
    if (!this.draft!.canBeSaved) return;
    this.notifications.showWithSpinner(t("tasks.label.save_task_progress"));
    const wrapper = await this.draft!.send().catch(() => undefined);
    if (!wrapper) return;
    const saved = t("tasks.label.save_task_success");
    if (this.parameters.showJumpToTasksLink) {
      const link = "#/tasks/all?jumpToTasks=true";
      this.notifications.successWithLink(saved, undefined, t("tasks.label.jump_to_tasks"), link);
    } else this.notifications.success(saved);
    this.wrapper = wrapper;
    this.closeDraft();
    if (!this.draft) this.closeModal(wrapper);
  }

  /** The words of a task that is there. */
  async save(): Promise<void> {
    this.takeText();
    const draft = this.draft!;
    if (!draft.canBeSaved) return;
    this.wrapper = await draft.send().catch(() => this.wrapper);
    this.closeDraft();
  }

  /** Leaves the words as they were. */
  async discard(): Promise<void> {
    this.takeText();
    if (this.edited.hasChanges && !(await this.mayDismiss())) return;
    this.edited.reset();
    this.isWriting = false;
  }

  /** Before files are added to a new task, it must be there. Answers whether it is. */
  async saveForDocuments(): Promise<boolean> {
    this.takeText();
    const isThere = await this.edited.sendForDocuments();
    this.wrapper = this.edited.wrapper;
    this.isWriting = true;
    return isThere;
  }

  async toggleCompleted(): Promise<void> {
    void inject(VibrateService).vibrateShort();
    const wrapper = this.wrapper!;
    const isOpen = wrapper.task.state !== "COMPLETED";
    try {
      this.wrapper = await (isOpen
        ? this.changes.complete(wrapper, wrapper.task)
        : this.changes.reopen(wrapper));
      const isOpenStill = isOpen && this.wrapper.task.state !== "COMPLETED";
      if (isOpenStill) this.notifications.success();
    } catch {
      // The person has been told.
    }
  }

  assignGroupMembers(): void {
    this.draft!.change({ assigneeRestriction: this.groupMembers });
    this.groupMembers = undefined;
  }

  /** Answers whether it was sent. */
  async comment(text: string): Promise<boolean> {
    // The next comment can be written meanwhile.
    this.notifications.showWithSpinner(t("common.notification.send_progress"), {
      clickThrough: true,
    });
    try {
      await this.changes.createTaskComment(this.wrapper!, text);
      this.notifications.success(t("common.notification.send_success"));
      return true;
    } catch {
      return false;
    }
  }

  toggleWatched(): void {
    this.changes.toggleWatched(this.wrapper!).catch(() => undefined);
  }

  /** The copy opens in a dialog of its own. */
  async copy(): Promise<void> {
    const isCopied = await succeeds(this.changes.duplicateTask(this.wrapper!));
    if (isCopied) this.closeModal();
  }

  async delete(): Promise<void> {
    if (await deleteTask(this.wrapper!).catch(() => false)) this.closeModal("task_deleted");
  }

  /** What is being written in a list that is gone can still become a new task. */
  private leaveLists(listIds: string[]): void {
    if (!this.wrapper || !listIds.includes(this.wrapper.task.containerId)) return;
    if (!this.hasUnsavedChanges()) {
      if (inject(DraftsService).of(this.wrapper.task.id).isEmpty) this.closeModal();
      return;
    }
    this.edited.beginAnew();
    this.wrapper = undefined;
  }

  /** Unless somebody has gone on writing while it was saved. */
  private closeDraft(): void {
    this.takeText();
    this.isWriting = false;
  }

  private mayDismiss(): Promise<boolean> {
    return inject(VlActionSheetService).showConfirmCancelActionSheet();
  }

  private get preset(): EditableTask {
    const { containerId, taskTitle, taskDescription, taskDueDate } = this.parameters;
    return {
      containerId,
      title: taskTitle,
      description: taskDescription,
      dueDate: taskDueDate,
      reminder: taskDueDate ? standardReminder(true) : undefined,
    };
  }

  private begin(wrapper: TaskWrapper): void {
    const { id, containerId } = wrapper.task;
    this.news = newsOf(wrapper.task);
    void inject(BadgeResetService).resetBadgeForOneTask(containerId, id);
    void this.refresh(wrapper);
  }

  /** Without an answer, it stays as it is known. */
  private async refresh(wrapper: TaskWrapper): Promise<void> {
    const fresh = await inject(TasksCacheService)
      .refreshTask(wrapper)
      .catch(() => undefined);
    if (fresh && this.wrapper?.task.id === fresh.task.id) this.wrapper = fresh;
  }
}
