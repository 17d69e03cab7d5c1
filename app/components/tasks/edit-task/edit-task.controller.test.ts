/*
 * Checks that EditTaskController keeps written words when saving fails, for a new task and for an
 * existing one. The fake service refuses until saves is set to true, so the same test runs through
 * a failed save, a refused cancel and then a successful save.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { TaskChangesService } from "@/common/tasks/task-changes.service";
import type { TaskEdit } from "@/common/tasks/task-edits";
import type { TaskWrapper } from "@/common/tasks/task-wrapper";
import { provide } from "@/registry";
import { VlActionSheetService } from "@/ui/action-sheet/vl-action-sheet.service";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { EditTaskController } from "./edit-task.controller";

const closed = vi.fn();
const mayDismiss = vi.fn(async () => false);
let saves: boolean;
const wrapper = { task: { id: "t1", title: "Tyres", state: "CREATED", containerId: "l1" } };

beforeEach(() => {
  vi.clearAllMocks();
  saves = false;
  const save = async (_: unknown, changes?: object) => {
    if (!saves) throw new Error("No line");
    return { task: { ...wrapper.task, ...changes } } as TaskWrapper;
  };
  // An existing task is sent as an edit; its after part goes through the same save as a new task.
  const written = (_: unknown, { after }: TaskEdit) => save(_, after);
  provide(TaskChangesService, { saveWritten: written, createTask: save as never });
  provide(NotificationFactory, { showWithSpinner() {}, success() {}, hide() {} });
  provide(VlActionSheetService, { showConfirmCancelActionSheet: mayDismiss });
});

test.each([
  { what: "a new task", parameters: { containerId: "l1" }, send: "add" as const },
  {
    what: "a task that is there",
    parameters: { taskWrapper: wrapper as TaskWrapper },
    send: "save" as const,
  },
])("the words of $what stay until they are saved or given up", async ({ parameters, send }) => {
  const vm = new EditTaskController(parameters, closed);
  vm.edit();
  vm.takeText = () => vm.draft?.write({ optionalTitle: "Winter tyres", content: "" } as never);
  await vm[send]();
  expect([vm.draft?.task.title, vm.hasUnsavedChanges()]).toEqual(["Winter tyres", true]);
  await vm.cancel();
  // The sheet answers false, so the dialog must stay open.
  expect(mayDismiss).toHaveBeenCalledOnce();
  expect(closed).not.toHaveBeenCalled();

  saves = true;
  await vm[send]();
  // hasUnsavedChanges calls takeText first, which could write the words into the draft again.
  vm.takeText = () => {};
  expect(vm.hasUnsavedChanges()).toBe(false);
  vm.end();
});
