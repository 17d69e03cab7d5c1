/*
 * Checks how choosing people leads to an opened chat or a created group, with every collaborator
 * replaced by a stub. The variables `company` and `chosen` steer the stubs: a test sets them
 * before it calls the service, and the stubs read them at the time of the call. What the service
 * then creates and opens is recorded in `created` and `opened`.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { AppSystemService } from "@/base/tenant/app-system.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { TenantProperties } from "@/base/tenant/tenant-properties";
import type { Restriction } from "@/common/users/restriction";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject, provide } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { GroupCacheService } from "./group-cache.service";
import { GroupChangesService } from "./group-changes.service";
import { GroupMemberService } from "./group-member.service";
import type { GroupWrapper } from "./group-wrapper";

/**
 * Holds just the fields that the search for an existing chat and the navigation read, hence the
 * cast.
 */
const chat = (id: string, ...userIds: string[]) =>
  ({
    group: { id, rapid: true, ownerRestriction: { userIds, userGroupIds: [] } },
  }) as unknown as GroupWrapper;

let company: Partial<TenantProperties>;
/** Whom the person chooses; nobody means that the choice was dismissed. */
let chosen: string[] | undefined;
const opened = vi.fn();
const created = vi.fn();
/**
 * Stands for both dialogs. It runs the `use` callback as soon as somebody is chosen and answers
 * the people only if that callback answers true, otherwise null. An empty list still counts as a
 * choice, because an empty array is truthy; only undefined dismisses.
 */
const choose = vi.fn(
  async ({ use }: { use?: (people: Restriction) => Promise<boolean> } = {}): Promise<never> => {
    const people = chosen && { userIds: chosen, userGroupIds: [] };
    return (people && (await use!(people)) ? people : null) as never;
  },
);
const createGroup = vi.fn(async () => null);

beforeEach(() => {
  // Clears the recorded calls but keeps the implementations given to `vi.fn`, so `choose` still
  // works in the next test.
  vi.clearAllMocks();
  company = { groupEnabled: true, rapidGroupEnabled: true, maxMembersInRapidGroup: 5 };
  // Reads `company` on each call, so a test may change a property after this setup.
  provide(TenantConfigurationService, { getTenantProperties: () => company as TenantProperties });
  provide(AppSystemService, {
    isProtectedButAllowedForCurrentUser: () => true,
    mayInvite: () => false,
  });
  provide(VlModalService, {
    showAddUsersAndUserGroupsFromBottom: choose,
    showAddUsersAndUserGroupsFromRight: choose,
    showCreateGroup: createGroup,
  });
  provide(NavigationService, { navigateToGroup: opened });
  provide(NotificationFactory, {
    showWithSpinner: () => undefined,
    hide: () => undefined,
    success: () => undefined,
  });
  // The chat with three people comes first on purpose: a search that looked only for tom, and not
  // at the number of members, would open the wrong one.
  provide(GroupCacheService, {
    getGroupWrappers: () => [
      chat("with tom and mai", "me", "tom", "mai"),
      chat("with tom", "me", "tom"),
    ],
  });
  provide(GroupChangesService, {
    create: async (group) => (created(group), chat("new")),
    startDirectMessage: async (userIds) => (created(userIds), chat("new")),
  });
});

// Only tom alone has a chat already. Mai is in one, but with a third person, so she gets a new
// chat, as do tom and mai together.
test.each([
  { people: ["tom"], opens: "with tom", creates: undefined },
  { people: ["mai"], opens: "new", creates: ["mai"] },
  { people: ["tom", "mai"], opens: "new", creates: ["tom", "mai"] },
  { people: undefined, opens: undefined, creates: undefined },
])("a chat with $people opens $opens", async ({ people, opens, creates }) => {
  chosen = people;
  await inject(GroupMemberService).selectMembersAndStartDirectMessage();
  expect(opened.mock.calls).toEqual(opens ? [[opens]] : []);
  expect(created.mock.calls).toEqual(creates ? [[creates]] : []);
  // Five members are allowed and the person is one of them, which leaves four to choose.
  expect(choose).toHaveBeenCalledWith(expect.objectContaining({ maxNewMembersCount: 4 }));
});

test("where there are no chats, a group begins; where there is neither, nothing does", async () => {
  company.rapidGroupEnabled = false;
  await inject(GroupMemberService).selectMembersAndStartDirectMessage();
  company.groupEnabled = false;
  await inject(GroupMemberService).selectMembersAndStartDirectMessage();
  expect(createGroup).toHaveBeenCalledOnce();
  expect(choose).not.toHaveBeenCalled();
});

test("a second choice does not invite those of the first", async () => {
  const group = {
    name: "Drivers",
    rapid: false,
    ownerRestriction: { userIds: [], userGroupIds: [] },
  };
  // The loop assigns to the shared `chosen`, which the dialog stub reads in each round. Both
  // rounds pass the same `group` object, so people written into it in the first would turn up in
  // the second.
  for (chosen of [["tom"], []]) {
    await inject(GroupMemberService).selectMembersAndCreateGroup(group);
  }
  const invited = created.mock.calls.map(([{ readerRestriction }]) => readerRestriction.userIds);
  expect(invited).toEqual([["tom"], []]);
});
