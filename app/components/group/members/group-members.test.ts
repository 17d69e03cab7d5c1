import { beforeEach, expect, test } from "vitest";
import { reactive } from "vue";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { GroupChangesService } from "@/common/groups/group-changes.service";
import type { GroupRestrictions } from "@/common/groups/group-data.service";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { GroupMembers } from "./group-members";

const people = (...userIds: string[]) => ({ userIds, userGroupIds: [] });

let wrapper: GroupWrapper;
let sent: GroupRestrictions[];
/**
 * One for each entry of `sent`, at the same index: true saves the lists, false fails the request.
 */
let answers: ((isSaved: boolean) => void)[];
/**
 * Counts error notifications and popups together, so a test sees that the person was told, not by
 * which of the two.
 */
let alerts: number;

beforeEach(() => {
  sent = [];
  answers = [];
  alerts = 0;
  wrapper = {
    isCurrentUserGroupOwner: true,
    group: {
      ...{ id: "g1", rapid: false, managed: false, options: { groupInvitationByAnyUser: true } },
      ...{ ownerRestriction: people("ada"), authorRestriction: people() },
      readerRestriction: people("tom"),
    },
  } as unknown as GroupWrapper;
  provide(GroupChangesService, {
    updateRestrictions: (_id, members) => {
      sent.push(members);
      return new Promise((resolve, reject) => {
        answers.push((isSaved) => {
          if (!isSaved) return reject(new Error("500"));
          // The lists enter the group before the promise resolves, so the members already read the
          // saved state when the save goes on.
          Object.assign(wrapper.group, members);
          resolve(wrapper);
        });
      });
    },
  });
  provide(GroupCacheService, { getOrLoadGroupWrapper: async () => wrapper });
  provide(NotificationFactory, { success: () => undefined, error: async () => void alerts++ });
  // Hands the promise on as it is, so a load that fails rejects inside the save too.
  provide(ServerErrorService, { told: (_text, answer) => answer });
  provide(VlPopupService, { alert: (() => void alerts++) as never });
});

/** The back end has been asked so often, and answers the last question. */
async function answer(count: number, isSaved = true): Promise<void> {
  // A save loads the group before it sends anything, so the request is not there yet when `move`
  // or `set` returns.
  await expect.poll(() => sent.length).toBe(count);
  answers[count - 1]!(isSaved);
}

test("of quick changes none is lost, and one is saved at a time", async () => {
  const members = new GroupMembers(wrapper);
  const saving = members.move("uwe", "readerRestriction");
  // The first request has to be out with uwe alone. Had the other two moves come sooner, it would
  // have carried all three, and no second one would follow.
  await expect.poll(() => sent.length).toBe(1);
  void members.move("mai", "readerRestriction");
  void members.move("tom", "ownerRestriction");
  // Nothing is answered yet: the three changes are laid over the saved list. Tom is missing
  // because his new role took him out of the readers.
  expect(members.all.readerRestriction.userIds).toEqual(["uwe", "mai"]);
  await answer(1);
  // The second request takes mai and tom together, so three changes need two saves.
  await answer(2);
  await saving;
  expect(wrapper.group.readerRestriction.userIds).toEqual(["uwe", "mai"]);
  expect(wrapper.group.ownerRestriction.userIds).toEqual(["ada", "tom"]);
});

test("what another owner has changed meanwhile stays", async () => {
  const members = new GroupMembers(wrapper);
  provide(GroupCacheService, {
    getOrLoadGroupWrapper: async () => {
      wrapper.group.readerRestriction = people("tom", "zoe");
      return wrapper;
    },
  });
  // The list known here was tom alone, so the change is only "add uwe". Laid over the loaded tom
  // and zoe, it gives tom, zoe, uwe.
  void members.set("readerRestriction", people("tom", "uwe"));
  await expect.poll(() => sent.length).toBe(1);
  expect(sent[0]!.readerRestriction.userIds).toEqual(["tom", "zoe", "uwe"]);
});

test("while nobody knows whom another owner has added, nothing is saved over it", async () => {
  const members = new GroupMembers(wrapper);
  provide(GroupCacheService, {
    getOrLoadGroupWrapper: () => Promise.reject(new Error("No answer")),
  });
  // The failed load ends the save before anything is sent, and the change is dropped, so the list
  // falls back to tom.
  expect([await members.set("readerRestriction", people("tom", "uwe")), sent]).toEqual([false, []]);
  expect(members.all.readerRestriction.userIds).toEqual(["tom"]);
});

test("what another owner undoes by saving in the same moment is saved again, once", async () => {
  const members = new GroupMembers(wrapper);
  const saving = members.move("uwe", "readerRestriction");
  await answer(1);
  await saving;
  // The group still holds uwe, so there is nothing to repeat.
  members.keep();
  expect(sent).toHaveLength(1);
  // The other owner's list came without uwe. His change is still remembered for a while after the
  // save, so `keep` finds the difference and sends it again.
  wrapper.group.readerRestriction = people("tom", "zoe");
  members.keep();
  await answer(2);
  expect(sent[1]!.readerRestriction.userIds).toEqual(["tom", "zoe", "uwe"]);
  await expect.poll(() => wrapper.group.readerRestriction.userIds).toContain("uwe");

  wrapper.group.readerRestriction = people("tom");
  members.keep();
  // A save started by `keep` would pass only through promises here, and those run before this
  // timer. Without the wait, the count would be checked too early to prove anything.
  await new Promise((done) => setTimeout(done));
  expect(sent).toHaveLength(2);
});

test("what another owner has saved while one's own change was on its way is saved again", async () => {
  // `GroupMembers` watches the wrapper while it saves, and only a reactive one tells it of a new
  // group.
  const shown = reactive(wrapper);
  // Puts a new group object in place, for the watcher looks at the group itself and not at the
  // lists within.
  const show = (members: Partial<GroupRestrictions>) =>
    (shown.group = { ...shown.group, ...members });
  provide(GroupChangesService, {
    async updateRestrictions(_id, members) {
      // During the first request only, the other owner replaces tom by zoe. Then one's own tom and
      // uwe overwrite that, so the difference is laid over them and sent as uwe and zoe.
      if (sent.push(members) === 1) show({ readerRestriction: people("zoe") });
      show(members);
      return shown;
    },
  });
  const members = new GroupMembers(shown);
  await members.move("uwe", "readerRestriction");
  // Now he takes out again whom he has added.
  show({ readerRestriction: people("uwe") });
  await members.move("mai", "readerRestriction");
  expect(sent.map(({ readerRestriction }) => readerRestriction?.userIds)).toEqual([
    ["tom", "uwe"],
    ["uwe", "zoe"],
    ["uwe", "mai"],
  ]);
});

test("the only owner stays, and nothing is sent", async () => {
  const members = new GroupMembers(wrapper);
  await members.set("ownerRestriction", people());
  // Moving ada to the readers would take her out of the owners, so it is refused like the empty
  // list before it.
  await members.move("ada", "readerRestriction");
  expect({ alerts, sent }).toEqual({ alerts: 2, sent: [] });
  expect(members.all.ownerRestriction.userIds).toEqual(["ada"]);
});

test("after a failure the list shows what is saved, also where only the answer was lost", async () => {
  const members = new GroupMembers(wrapper);
  const saving = members.set("readerRestriction", people());
  expect(members.all.readerRestriction.userIds).toEqual([]);
  await answer(1, false);
  await saving;
  expect(members.all.readerRestriction.userIds).toEqual(["tom"]);

  const again = members.set("readerRestriction", people());
  await expect.poll(() => sent.length).toBe(2);
  // The load before sending is over, so this one answers only the reload after the failure. It
  // empties the list as if the request had been saved after all.
  provide(GroupCacheService, {
    async getOrLoadGroupWrapper() {
      wrapper.group.readerRestriction = people();
      return wrapper;
    },
  });
  await answer(2, false);
  await again;
  expect(members.all.readerRestriction.userIds).toEqual([]);
});

test("who only invites leaves the owners out, and as they are", async () => {
  Object.assign(wrapper, { isCurrentUserGroupOwner: false, isCurrentUserGroupAuthor: true });
  // Ada is an owner, so she is dropped from the new authors, and the request has no owner list at
  // all.
  void new GroupMembers(wrapper).set("authorRestriction", people("uwe", "ada"));
  await expect.poll(() => sent.length).toBe(1);
  expect(sent).toEqual([{ readerRestriction: people("tom"), authorRestriction: people("uwe") }]);
});

test.each([true, false])(
  "whoever owns a group no more is told, and nobody gets lost (may still invite: %s)",
  async (isCurrentUserGroupAuthor) => {
    const members = new GroupMembers(wrapper);
    provide(GroupCacheService, {
      async getOrLoadGroupWrapper() {
        Object.assign(wrapper, { isCurrentUserGroupOwner: false, isCurrentUserGroupAuthor });
        return wrapper;
      },
    });
    // The right is lost during the load. If the person may still invite, sending the lists without
    // the owners would take tom from the readers and add him nowhere, so the whole change is
    // refused.
    expect(await members.move("tom", "ownerRestriction")).toBe(false);
    expect({ alerts, sent }).toEqual({ alerts: 1, sent: [] });
    expect(members.all.readerRestriction.userIds).toEqual(["tom"]);
  },
);
