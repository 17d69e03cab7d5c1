import { effectScope } from "vue";
import { t } from "@/base/language/texts";
import { EditedRecord } from "@/base/records/edited-record";
import { plain } from "@/base/storage/stored-entry";
import { succeeds } from "@/base/utils/succeeds";
import type { EditedText } from "@/common/rich-text-editor/edited-text";
import { hasText } from "@/common/rich-text/has-text";
import { inject } from "@/registry";
import { keepChanges, type KeptChanges } from "@/ui/forms/kept-changes";
import { loadUndisputed } from "@/ui/forms/laid-over";
import type { EditableTask } from "../task";
import { TaskChangesService } from "../task-changes.service";
import { TaskContainersService } from "../task-containers.service";
import type { TaskWrapper } from "../task-wrapper";

/** Whether a field is written in the editor. The others are saved by themselves. */
const IS_WRITTEN: Record<keyof EditableTask, boolean> = {
  title: true,
  description: true,
  containerId: true,
  dueDate: true,
  priority: true,
  reminder: true,
  recurring: true,
  tagIds: true,
  assigneeRestriction: true,
  state: false,
  attachmentIds: false,
};
const FIELDS = (Object.keys(IS_WRITTEN) as (keyof EditableTask)[]).filter(
  (field) => IS_WRITTEN[field],
);

let count = 0;

/** A task that is being written. It outlives its editor, so that nothing is lost that could not be saved. */
export class TaskDraft extends EditedRecord<EditableTask> {
  readonly id = ++count;
  /** Grows when the words change elsewhere than in their editor, which shows them then. */
  textVersion = 0;
  private hasBegunWriting = false;
  readonly kept: KeptChanges;
  /** Nobody writes there any more. Changes that were neither saved nor dropped are found again. */
  readonly end: () => void;

  /** Without a task, it is a new one. */
  constructor(
    /** By which changes are found again: each place has its own. */
    name: string,
    public wrapper?: TaskWrapper,
    preset: EditableTask = {},
  ) {
    super(editable(wrapper ? plain(wrapper.task) : preset));
    const scope = effectScope(true);
    this.kept = scope.run(() => keepChanges(name, this))!;
    this.end = () => scope.stop();
  }

  get task(): EditableTask {
    return this.draft;
  }

  get containerId(): string | undefined {
    const { containerId } = this.task;
    return this.wrapper ? containerId : inject(TaskContainersService).idForNewTask(containerId);
  }

  get canBeSaved(): boolean {
    return Boolean(this.task.title?.trim()) && !this.isSaving;
  }

  /** The editor writes some texts anew that nobody has touched: what it says first is no change. */
  begin(text: EditedText): void {
    if (this.hasBegunWriting) return;
    this.hasBegunWriting = true;
    const untouched = (["title", "description"] as const).filter(
      (field) => !this.hasChanged(field),
    );
    this.write(text);
    const asWritten = untouched.map((field) => [field, this.task[field]]);
    this.restate(Object.fromEntries(asWritten));
  }

  write({ optionalTitle, content }: EditedText): void {
    this.task.title = optionalTitle || undefined;
    this.task.description = hasText(content) ? content : undefined;
  }

  change(changes: EditableTask): void {
    Object.assign(this.task, tidy(changes));
  }

  /** Somebody begins to write: others may have changed the task since it was opened here. */
  open(wrapper: TaskWrapper): void {
    this.wrapper = wrapper;
    this.follow(editable(plain(wrapper.task)));
    this.hasBegunWriting = false;
  }

  override giveBack(changes: Parameters<EditedRecord<EditableTask>["giveBack"]>[0]): void {
    super.giveBack(changes);
    this.textVersion++;
  }

  override reset(): void {
    super.reset();
    this.textVersion++;
  }

  drop(): void {
    this.reset();
    this.end();
  }

  /** Its list is gone, and its task with it: what stands here is a new one. */
  beginAnew(): void {
    if (this.wrapper) this.before = {};
    this.wrapper = undefined;
  }

  /** Rejects where that fails, or where another text is to stay; the person has been told. */
  async send(): Promise<TaskWrapper> {
    const changes = inject(TaskChangesService);
    const { wrapper } = this;
    const before = plain(this.before);
    this.wrapper = await this.save((after) =>
      wrapper
        ? changes.saveWritten(wrapper, { before, after }, (load, known) =>
            loadUndisputed(this, load, known),
          )
        : changes.createTask(after, this),
    );
    return this.wrapper;
  }

  /** Files belong to a task that is there. Answers whether it is. */
  async sendForDocuments(): Promise<boolean> {
    if (this.isSaving) return false;
    if (!this.task.title?.trim()) {
      this.task.title = t("tasks.label.default-task-title");
      this.textVersion++;
    }
    return succeeds(this.send());
  }
}

const editable = (task: EditableTask) =>
  tidy(Object.fromEntries(FIELDS.map((field) => [field, task[field]])));

/** In which order reminders were chosen makes no difference, and neither do empty lists. */
function tidy(task: EditableTask): EditableTask {
  const { tagIds, reminder } = task;
  const times = reminder?.times?.toSorted(
    (a, b) => a.relativeMinutesBefore - b.relativeMinutesBefore,
  );
  return {
    ...task,
    ...(tagIds?.length === 0 && { tagIds: undefined }),
    ...(reminder && { reminder: times?.length ? { ...reminder, times } : undefined }),
  };
}
