import { plain } from "@/base/storage/stored-entry";
import { isEqual } from "@/base/utils/is-equal";
import type { EditedText } from "@/common/rich-text-editor/rich-text-editor.controller";
import { hasText } from "@/common/rich-text/has-text";
import { Live } from "@/live";
import { inject } from "@/registry";
import type { EditableTask } from "../task";
import { TaskChangesService } from "../task-changes.service";
import type { TaskWrapper } from "../task-wrapper";

const FIELDS = [
  "title",
  "description",
  "containerId",
  "dueDate",
  "priority",
  "reminder",
  "recurring",
  "tagIds",
  "assigneeRestriction",
] as const satisfies (keyof EditableTask)[];

let count = 0;

/** A task that is being written. It outlives its editor, so that nothing is lost that could not be saved. */
export class TaskDraft extends Live {
  readonly id = ++count;
  readonly task: EditableTask;
  private begun: EditableTask;
  private hasBegunWriting = false;
  isSaving = false;

  /** Without a task, it is a new one. */
  constructor(
    public wrapper?: TaskWrapper,
    preset: EditableTask = {},
  ) {
    super();
    const task = wrapper ? plain(wrapper.task) : preset;
    this.task = structuredClone(Object.fromEntries(FIELDS.map((field) => [field, task[field]])));
    this.begun = structuredClone(plain(this.task));
  }

  get isChanged(): boolean {
    return FIELDS.some((field) => this.isFieldChanged(field));
  }

  get canBeSaved(): boolean {
    return Boolean(this.task.title?.trim()) && !this.isSaving;
  }

  /** The editor writes some texts anew that nobody has touched: what it says first is no change. */
  begin(text: EditedText): void {
    if (this.hasBegunWriting) return;
    this.hasBegunWriting = true;
    const isUntouched = !this.isFieldChanged("title") && !this.isFieldChanged("description");
    this.write(text);
    if (isUntouched) {
      this.begun.title = this.task.title;
      this.begun.description = this.task.description;
    }
  }

  write({ optionalTitle, content }: EditedText): void {
    this.task.title = optionalTitle || undefined;
    this.task.description = hasText(content) ? content : undefined;
  }

  change(changes: EditableTask): void {
    Object.assign(this.task, changes);
  }

  /** Rejects where that fails; the person has been told. */
  async save(): Promise<TaskWrapper> {
    const changes = inject(TaskChangesService);
    this.isSaving = true;
    try {
      const changed = FIELDS.filter((field) => this.isFieldChanged(field));
      const edit = Object.fromEntries(changed.map((field) => [field, plain(this.task[field])]));
      this.wrapper = await (this.wrapper
        ? changes.updateTask(this.wrapper, edit)
        : changes.createTask(plain(this.task)));
      this.begun = structuredClone(plain(this.task));
      return this.wrapper;
    } finally {
      this.isSaving = false;
    }
  }

  private isFieldChanged(field: (typeof FIELDS)[number]): boolean {
    return !isEqual(comparable(this.task, field), comparable(this.begun, field));
  }
}

/** In which order reminders were chosen makes no difference, and neither do empty lists. */
function comparable(task: EditableTask, field: (typeof FIELDS)[number]): unknown {
  if (field === "reminder") {
    const minutes = task.reminder?.times.map(({ relativeMinutesBefore }) => relativeMinutesBefore);
    return (minutes ?? []).toSorted((a, b) => a - b).join();
  }
  if (field === "tagIds") return task.tagIds ?? [];
  return plain(task[field]);
}
