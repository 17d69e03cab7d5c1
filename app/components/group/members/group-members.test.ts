import { beforeEach, expect, test } from "vitest";
import { GroupChangesService } from "@/common/groups/group-changes.service";
import type { GroupRestrictions } from "@/common/groups/group-data.service";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { GroupMembers } from "./group-members";

const people = (...userIds: string[]) => ({ userIds, userGroupIds: [] });

let wrapper: GroupWrapper;
let sent: GroupRestrictions[];
let answers: ((isSaved: boolean) => void)[];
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
          Object.assign(wrapper.group, members);
          resolve(wrapper);
        });
      });
    },
  });
  provide(NotificationFactory, {
    showWithSpinner: () => undefined,
    hide: () => undefined,
    success: () => undefined,
  });
  provide(VlPopupService, { alert: (() => void alerts++) as never });
});

test("of quick changes none is lost, and one is saved at a time", async () => {
  const members = new GroupMembers(wrapper);
  const saving = members.move(["uwe"], "readerRestriction");
  void members.move(["mai"], "readerRestriction");
  void members.move(["tom"], "ownerRestriction");
  expect(sent).toHaveLength(1);
  answers[0]!(true);
  await expect.poll(() => sent.length).toBe(2);
  answers[1]!(true);
  await saving;
  expect(wrapper.group.readerRestriction.userIds).toEqual(["uwe", "mai"]);
  expect(wrapper.group.ownerRestriction.userIds).toEqual(["ada", "tom"]);
});

test("the only owner stays, and nothing is sent", async () => {
  const members = new GroupMembers(wrapper);
  await members.remove("ada");
  expect({ alerts, sent }).toEqual({ alerts: 1, sent: [] });
  expect(members.all.ownerRestriction.userIds).toEqual(["ada"]);
});

test("after a failure the list shows what is saved", async () => {
  const members = new GroupMembers(wrapper);
  const saving = members.remove("tom");
  expect(members.all.readerRestriction.userIds).toEqual([]);
  answers[0]!(false);
  await saving;
  expect(members.all.readerRestriction.userIds).toEqual(["tom"]);
});

test("who only invites leaves the owners out", async () => {
  Object.assign(wrapper, { isCurrentUserGroupOwner: false, isCurrentUserGroupAuthor: true });
  void new GroupMembers(wrapper).move(["uwe"], "authorRestriction");
  expect(sent).toEqual([{ readerRestriction: people("tom"), authorRestriction: people("uwe") }]);
});
