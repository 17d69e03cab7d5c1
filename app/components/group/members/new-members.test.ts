/*
 * Follows one `NewMembers` through four looks at two groups, and checks which names stay listed
 * and how often the badge is reset.
 */
import { expect, test, vi } from "vitest";
import { BadgeResetService } from "@/common/badges/badge-reset.service";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { provide } from "@/registry";
import { NewMembers } from "./new-members";

const group = (id: string, ...joined: string[]) =>
  ({
    group: { id },
    badges: { memberSum: joined.length },
    badgesFromServer: {
      memberNew: { values: joined.map((userId) => ({ id: userId, originatorUserId: "ada" })) },
    },
  }) as unknown as GroupWrapper;

test("who is new is seen once, and stays in sight until another group opens", () => {
  const resetBadgeMemberNew = vi.fn();
  provide(BadgeResetService, { resetBadgeMemberNew, resetBadgeMemberAdminNew: vi.fn() });
  const members = new NewMembers();
  const idsAfter = (wrapper: GroupWrapper) => {
    members.look(wrapper);
    // Reads the list and not the answer of `look`, which would also name ada, who added them.
    return members.list.map(({ id }) => id);
  };
  expect(idsAfter(group("g1", "tom"))).toEqual(["tom"]);
  expect(idsAfter(group("g1"))).toEqual(["tom"]);
  expect(idsAfter(group("g1", "tom", "zoe"))).toEqual(["tom", "zoe"]);
  // Only the first and third look have a `memberSum` above zero. The other two reset nothing.
  expect(resetBadgeMemberNew).toHaveBeenCalledTimes(2);
  expect(idsAfter(group("g2"))).toEqual([]);
});
