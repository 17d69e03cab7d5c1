/*
 * Checks that saving adds an edit to what is stored by then, and that a failed save loses nothing.
 * `taskContainer` serves both as the list the dialog was opened with and as the stored state that
 * `loadPresent` copies at the time of saving.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { reactive, toRaw } from "vue";
import { UserService } from "@/base/session/user.service";
import { PermissionService } from "@/common/security/permission.service";
import { TaskContainersService } from "@/common/tasks/task-containers.service";
import { inject, provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { AddOrEditTaskContainerController } from "./add-or-edit-task-container.controller";

const update = vi.fn(async (): Promise<undefined> => undefined);
const closed = vi.fn();
const taskContainer = reactive({
  id: "c1",
  position: 1,
  title: { en: "Kitchen" },
  memberRestriction: { userIds: ["a"], userGroupIds: [] as string[] },
});

beforeEach(() => {
  vi.clearAllMocks();
  provide(UserService, { getUserId: () => "me" });
  provide(PermissionService, { showReallySaveDialogWithRestrictionWarning: async () => true });
  provide(TaskContainersService, {
    update,
    // `structuredClone` cannot copy a reactive proxy, hence `toRaw`. The copy keeps the controller
    // from changing the shared fixture.
    loadPresent: async () => structuredClone(toRaw(taskContainer)),
  });
});

test("a member whom somebody else has added meanwhile stays", async () => {
  const vm = new AddOrEditTaskContainerController({ taskContainer }, closed);
  vm.draft.title.en = "Canteen";
  // The dialog was opened with member "a" alone. Only the title is edited, so "b" has to come
  // through from the stored list.
  taskContainer.memberRestriction = { userIds: ["a", "b"], userGroupIds: [] };
  await vm.save();
  expect(update).toHaveBeenCalledExactlyOnceWith({
    ...taskContainer,
    title: { en: "Canteen" },
    memberRestriction: { userIds: ["a", "b"], userGroupIds: [] },
  });
  expect(closed).toHaveBeenCalledOnce();
});

test("what could not be saved is still there, and can be saved again", async () => {
  const vm = new AddOrEditTaskContainerController({ taskContainer }, closed);
  vm.draft.title.en = "Canteen";
  // Fails just once; the second save gets the normal implementation again.
  update.mockRejectedValueOnce(new Error("refused"));
  await vm.save();
  expect(closed).not.toHaveBeenCalled();
  // The changes still count as unsaved, and no toast has appeared.
  expect([vm.hasUnsavedChanges(), inject(NotificationFactory).toast]).toEqual([true, undefined]);
  await vm.save();
  expect(closed).toHaveBeenCalledOnce();
});
