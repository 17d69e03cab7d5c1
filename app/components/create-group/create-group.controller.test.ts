/*
 * Checks the two ways in which CreateGroupController ends: an ordinary group goes on to the choice
 * of members, a managed one is created directly, after a question where one is due. The stubs are
 * shared by the tests and their recorded calls are cleared before each. PermissionService isn't
 * replaced here, so `ask` shows whether its warning gets as far as the popup.
 */
import { beforeEach, expect, test, vi } from "vitest";
import * as pictures from "@/common/files/pick-picture";
import type { NewGroup } from "@/common/groups/group";
import { GroupChangesService } from "@/common/groups/group-changes.service";
import { GroupMemberService } from "@/common/groups/group-member.service";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { CreateGroupController } from "./create-group.controller";

const closed = vi.fn();
const chooseMembers = vi.fn<(group: NewGroup, picture?: Blob) => Promise<"success" | undefined>>();
/**
 * Answers with the very group it was given, so what was sent can be read from the result the
 * dialog closes with.
 */
const create = vi.fn(async (group: NewGroup) => ({ group }) as GroupWrapper);
const ask = vi.fn();

beforeEach(() => {
  vi.clearAllMocks();
  provide(GroupMemberService, { selectMembersAndCreateGroup: chooseMembers });
  provide(GroupChangesService, { create });
  provide(NotificationFactory, { success: () => undefined });
  provide(VlPopupService, { confirm: ask });
});

test("a group gets its members in a second step; coming back from there, all is as it was", async () => {
  const picture = new Blob(["picture"]);
  vi.spyOn(pictures, "pickSquarePicture").mockResolvedValue(picture);
  const vm = new CreateGroupController({}, closed);
  expect(vm.hasUnsavedChanges()).toBe(false);
  // The name is still empty, so this ends before any service is called.
  await vm.nextOrCreate();
  expect(chooseMembers).not.toHaveBeenCalled();

  vm.group.draft.name = "Drivers";
  await vm.group.choosePicture();
  // The first answer stands for coming back without a group, the second for a failure. Neither may
  // close the dialog, and both must leave it ready for another try, or the third call further down
  // would do nothing.
  chooseMembers.mockResolvedValueOnce(undefined).mockRejectedValueOnce(new Error("500"));
  await vm.nextOrCreate();
  await vm.nextOrCreate();
  expect(closed).not.toHaveBeenCalled();

  chooseMembers.mockResolvedValueOnce("success");
  await vm.nextOrCreate();
  // Nobody has touched these options: they are the ones the controller starts with, and they must
  // arrive unchanged.
  const options = { color: "-1", groupInvitationByAnyUser: true, eventCreationByAnyUser: true };
  const group = expect.objectContaining({ name: "Drivers", rapid: false, options });
  expect(chooseMembers).toHaveBeenLastCalledWith(group, picture);
  expect(closed).toHaveBeenCalledExactlyOnceWith("success");
});

test.each([
  { who: "one owner", userGroupIds: [], asks: true },
  { who: "a user group", userGroupIds: ["drivers"], asks: false },
])("a managed group of $who is created after a question: $asks", async ({ userGroupIds, asks }) => {
  // The first question is refused, later ones are agreed to. With a single owner, the first call
  // therefore creates nothing and the second one does, which makes two questions. With a user
  // group as owner the only call goes through without any.
  ask.mockResolvedValueOnce(false).mockResolvedValue(true);
  const vm = new CreateGroupController({ managed: true }, closed);
  vm.group.draft.name = "Drivers";
  vm.group.draft.members!.ownerRestriction = { userIds: ["me"], userGroupIds };
  if (asks) {
    await vm.nextOrCreate();
    expect(create).not.toHaveBeenCalled();
  }
  await vm.nextOrCreate();
  expect(ask).toHaveBeenCalledTimes(asks ? 2 : 0);
  expect(closed).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ group: expect.objectContaining({ managed: true }) }),
  );
});
