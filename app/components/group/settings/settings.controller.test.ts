import { beforeEach, expect, test, vi } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { UserService } from "@/base/session/user.service";
import { GroupChangesService } from "@/common/groups/group-changes.service";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { MessagesCacheService } from "@/common/messages/messages-cache.service";
import { provide } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { SettingsController } from "./settings.controller";

/** What the person was asked and told, and what was sent, in order. */
let done: string[];
/**
 * What leaveGroup answers: false means that the person is still a member afterwards.
 */
let hasLeft: boolean;
const closed = vi.fn();

/**
 * Notes that the popup was shown and answers yes, so every confirmation in these tests goes
 * through.
 */
const answer = (what: string) => () => {
  done.push(what);
  return Promise.resolve(true) as never;
};

beforeEach(() => {
  done = [];
  hasLeft = true;
  closed.mockClear();
  provide(UserService, { getUserId: () => "me" });
  provide(VlPopupService, { alert: answer("alert"), confirm: answer("confirm") });
  provide(NotificationFactory, {
    showWithSpinner: () => undefined,
    hide: () => undefined,
    success: () => undefined,
  });
  provide(NavigationService, {
    replaceByHome: () => void done.push("home"),
    navigateToGroupMembersTab: async () => void done.push("members"),
  });
  provide(MessagesCacheService, {
    hangUp: () => void done.push("hang up"),
    listen: () => void done.push("listen"),
  });
  provide(GroupChangesService, {
    leaveGroup: async () => {
      done.push("leave");
      return hasLeft;
    },
  });
});

/**
 * Without arguments, "me" is the sole owner and nobody else is in the group. The cast is needed
 * because only the fields that the controller reads here are filled in.
 */
function open({
  owners = ["me"],
  readers = [] as string[],
  userGroups = [] as string[],
  ownerGroups = [] as string[],
} = {}) {
  const group = {
    ...{ id: "g1", name: "Drivers", description: "", options: { color: "2" } },
    ownerRestriction: { userIds: owners, userGroupIds: ownerGroups },
    readerRestriction: { userIds: readers, userGroupIds: userGroups },
    authorRestriction: { userIds: [], userGroupIds: [] },
  };
  const groupWrapper = { group, isCurrentUserGroupOwner: true } as unknown as GroupWrapper;
  return new SettingsController({ groupWrapper }, closed);
}

// The owner is held back only with both conditions met: others would remain, and no other owner is
// there. A single reader does not count as others, since no list has more than one person. In the
// last case the group "leads" owns it as well, so somebody is left to look after it.
test.each([
  { who: "the only owner of several people", members: { readers: ["a", "b"] }, may: false },
  { who: "the only owner of a user group", members: { userGroups: ["all"] }, may: false },
  { who: "the owner of a group of two", members: { readers: ["a"] }, may: true },
  { who: "one of two owners", members: { owners: ["me", "a"], readers: ["b", "c"] }, may: true },
  { who: "an owner beside a user group", members: { ownerGroups: ["leads"] }, may: true },
])("$who may leave: $may", async ({ members, may }) => {
  await open(members).leave();
  // The live line is hung up before the request to leave. Whoever may not leave gets no
  // confirmation, only the alert and then the members tab.
  expect(done).toEqual(may ? ["confirm", "hang up", "leave", "home"] : ["alert", "members"]);
  expect(closed).toHaveBeenCalledOnce();
});

test("whom a user group keeps in the group stays there", async () => {
  hasLeft = false;
  await open().leave();
  // There is no "home" here, and "listen" comes last: the person stays a member and has to hear of
  // new messages again.
  expect(done).toEqual(["confirm", "hang up", "leave", "listen"]);
});

test("settings that were not saved stay in the dialog, and nobody loses them unasked", async () => {
  // The first save fails and the later ones succeed, which gives both outcomes in one dialog.
  const update = vi.fn().mockRejectedValueOnce(new Error("500")).mockResolvedValue({});
  provide(GroupChangesService, { update });
  const settings = open();
  expect(settings.hasUnsavedChanges()).toBe(false);
  settings.edited.draft.options.color = "3";
  expect(settings.hasUnsavedChanges()).toBe(true);
  // Putting the old colour back counts as unchanged, so the draft is compared by value and not by
  // whether it was touched.
  settings.edited.draft.options.color = "2";
  expect(settings.hasUnsavedChanges()).toBe(false);
  // A name of blanks only is no name, and save() must stop before any request.
  settings.edited.draft.name = "  ";
  await settings.save();
  expect(update).not.toHaveBeenCalled();

  settings.edited.draft.name = "Drivers of the north";
  settings.edited.draft.options.messageCreateByOwnerOnly = true;
  await settings.save();
  // Also where another owner deletes the group.
  appEvents.emit("group:clearcache", { groupId: "g1" });
  // Neither the failed save nor the deletion of the group may close the dialog while something in
  // it is unsaved.
  expect(closed).not.toHaveBeenCalled();
  expect(settings.hasUnsavedChanges()).toBe(true);

  await settings.save();
  // Another owner has saved since the dialog opened.
  const [known, edit] = update.mock.lastCall!;
  // The present group differs from the known one in description and colour. Only the name and the
  // new option were edited here, so just these two are laid over it, and the other owner's changes
  // survive.
  const present = { ...known, description: "All tours", options: { color: "5" } };
  expect(await edit(async () => present)).toEqual({
    ...present,
    name: "Drivers of the north",
    options: { color: "5", messageCreateByOwnerOnly: true },
  });
  expect(closed).toHaveBeenCalledOnce();
});
