/*
 * Runs one row of a task list: ticking the task off, opening it in a modal, writing it in place
 * and choosing who does it. The task is read through `getWrapper` at each use, so the row follows
 * the wrapper it is given. The methods share `draft`: `edit` sets it, `cancel` drops it, and
 * `save` takes it off and puts it back if sending fails. App events can close an unchanged draft
 * or hand a changed one over when its container goes.
 */
import { watch } from "vue";
import { appEvents } from "@/base/events/app-events";
import { BadgeResetService } from "@/common/badges/badge-reset.service";
import { Controller } from "@/controller";
import { VibrateService } from "@/device/vibrate.service";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { namesOfLeftChanges } from "@/ui/forms/left-changes";
import { CompletionQueueService } from "../completion-queue.service";
import { TaskDraft } from "../editor/task-draft";
import { TaskDraftsService } from "../editor/task-drafts.service";
import { type Assignment, chooseAssignees } from "../options/assign-people";
import { TaskChangesService } from "../task-changes.service";
import type { TaskWrapper } from "../task-wrapper";
import { TasksCacheService } from "../tasks-cache.service";

declare module "@/base/events/app-events" {
  interface AppEvents {
    /** Somebody writes there. Editors in which nothing was written close. */
    "task:editor-opened": { draft: TaskDraft };
  }
}

/** One task in a list. */
export class TaskRowController extends Controller {
  private readonly queue = inject(CompletionQueueService);
  private readonly cache = inject(TasksCacheService);
  /** While it is written in its place. */
  draft?: TaskDraft;

  constructor(private readonly getWrapper: () => TaskWrapper) {
    super();
    this.untilEnd(
      // What somebody has written here before, the next row of the task goes on with.
      watch(
        () => this.isVisited && namesOfLeftChanges().includes(this.nameOfChanges),
        (areLeft) => areLeft && (this.draft ??= new TaskDraft(this.nameOfChanges, this.wrapper)),
      ),
      () => this.draft?.end(),
      appEvents.on("task:editor-opened", ({ draft }) => {
        // The row that emits this event hears it too, so the ids are compared to keep it from
        // cancelling the draft it has just begun.
        if (draft.id !== this.draft?.id && !this.draft?.hasChanges) this.cancel();
      }),
      appEvents.on("task-containers:gone", ({ ids }) => {
        if (ids.includes(this.wrapper.task.containerId)) this.bringHome();
      }),
    );
  }

  get isTicked(): boolean {
    return this.queue.isTicked(this.wrapper);
  }

  get isLeaving(): boolean {
    return this.queue.isLeaving(this.wrapper);
  }

  complete(): void {
    void inject(VibrateService).vibrateShort();
    this.resetBadge();
    this.queue.toggle(this.wrapper);
  }

  open(showCommentTextArea = false): void {
    const { wrapper } = this;
    void inject(VlModalService).showEditTask({ taskWrapper: wrapper, showCommentTextArea });
  }

  edit(): void {
    this.draft = new TaskDraft(this.nameOfChanges, this.wrapper);
    appEvents.emit("task:editor-opened", { draft: this.draft });
    this.resetBadge();
  }

  cancel(): void {
    this.draft?.drop();
    this.draft = undefined;
  }

  /** The row is back at once. What could not be saved is there to be saved again. */
  async save(): Promise<void> {
    const draft = this.draft!;
    // While the request runs, a refresh of the cache may no longer contain the task; holding it
    // keeps it in the list until `letGo`.
    const letGo = this.cache.hold(this.wrapper.task.id);
    // From here on the local variable alone keeps the draft, so a failure can bring it back.
    this.draft = undefined;
    try {
      await draft.send();
      draft.end();
    } catch {
      // The callback for the row's end found no draft while this one was being sent, so it is
      // ended here.
      if (this.hasEnded) draft.end();
      else this.draft = draft;
    } finally {
      letGo();
    }
  }

  async assign(): Promise<void> {
    const { wrapper } = this;
    const save = async ({ assigneeRestriction, losesSight }: Assignment) => {
      try {
        await inject(TaskChangesService).updateTask(wrapper, { assigneeRestriction });
      } catch {
        // The person has been told.
        return false;
      }
      // Comes after the update has succeeded: a failed one has to leave the task in the list.
      if (losesSight) this.cache.remove(wrapper.task.id);
      return true;
    };
    await chooseAssignees(() => wrapper.task, wrapper.task, save);
  }

  private get wrapper(): TaskWrapper {
    return this.getWrapper();
  }

  private get nameOfChanges(): string {
    return `task-row/${this.wrapper.task.id}`;
  }

  private bringHome(): void {
    const { draft } = this;
    if (!draft?.hasChanges) return;
    // Cleared before the handover, so that the end of this row does not end a draft that now lives
    // elsewhere.
    this.draft = undefined;
    inject(TaskDraftsService).bringHome([{ day: "all", draft, isOpen: true }]);
  }

  private resetBadge(): void {
    const { containerId, id } = this.wrapper.task;
    void inject(BadgeResetService).resetBadgeForOneTask(containerId, id);
  }
}
