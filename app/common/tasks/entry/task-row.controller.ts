import { appEvents } from "@/base/events/app-events";
import { BadgeResetService } from "@/common/badges/badge-reset.service";
import { Controller } from "@/controller";
import { VibrateService } from "@/device/vibrate.service";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { CompletionQueueService } from "../completion-queue.service";
import { TaskDraft } from "../editor/task-draft";
import { TaskDraftsService } from "../editor/task-drafts.service";
import { chooseAssignees } from "../options/assign-people";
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
  private readonly drafts = inject(TaskDraftsService);
  /** While it is written in its place. */
  draft?: TaskDraft;

  constructor(private readonly getWrapper: () => TaskWrapper) {
    super();
    this.draft = this.drafts.take(getWrapper());
    this.untilEnd(
      () => this.leaveDraft(),
      appEvents.on("task-containers:gone", ({ ids }) => {
        if (ids.includes(this.wrapper.task.containerId)) this.leaveDraft();
      }),
      appEvents.on("task:editor-opened", ({ draft }) => {
        if (draft.id !== this.draft?.id && !this.draft?.hasChanges) this.draft = undefined;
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
    this.draft = new TaskDraft(this.wrapper);
    appEvents.emit("task:editor-opened", { draft: this.draft });
    this.resetBadge();
  }

  /** The row is back at once. What could not be saved is there to be saved again. */
  async save(): Promise<void> {
    const draft = this.draft!;
    this.draft = undefined;
    try {
      await draft.send();
    } catch {
      if (this.hasEnded) this.drafts.keep(this.wrapper, draft);
      else this.draft = draft;
    }
  }

  async assign(): Promise<void> {
    const { wrapper } = this;
    const assignment = await chooseAssignees(() => wrapper.task, wrapper.task);
    if (!assignment) return;
    const { assigneeRestriction, losesSight } = assignment;
    await inject(TaskChangesService)
      .updateTask(wrapper, { assigneeRestriction })
      .then(() => losesSight && inject(TasksCacheService).remove(wrapper.task.id))
      // The person has been told.
      .catch(() => undefined);
  }

  private get wrapper(): TaskWrapper {
    return this.getWrapper();
  }

  private leaveDraft(): void {
    this.drafts.keep(this.wrapper, this.draft);
    this.draft = undefined;
  }

  private resetBadge(): void {
    const { containerId, id } = this.wrapper.task;
    void inject(BadgeResetService).resetBadgeForOneTask(containerId, id);
  }
}
