import type { Restriction } from "@/common/users/restriction";
import { type MemberRole, type Members } from "./member-roles";

const ROLES = ["ownerRestriction", "authorRestriction", "readerRestriction"] as const;

export const without = (ids: string[], others: string[]) =>
  ids.filter((id) => !others.includes(id));

/** Nobody has two roles: whoever gets one loses the other. */
export function withRole(members: Members, role: MemberRole, restriction: Restriction): Members {
  return eachRole((other) => {
    if (other === role) return restriction;
    const { userIds, userGroupIds } = members[other];
    return { userIds: without(userIds, restriction.userIds), userGroupIds };
  });
}

/** Lays what somebody has changed over what others have made of the members meanwhile. */
export function mergeMembers(before: Members, after: Members, present: Members): Members {
  const addedTo = (role: MemberRole) => without(after[role].userIds, before[role].userIds);
  return eachRole((role) => {
    const addedElsewhere = ROLES.flatMap((other) => (other === role ? [] : addedTo(other)));
    const merge = (list: keyof Restriction & `${string}Ids`) =>
      mergeIds(before[role][list], after[role][list], present[role][list]);
    return {
      userIds: without(merge("userIds"), addedElsewhere),
      userGroupIds: merge("userGroupIds"),
    };
  });
}

/** Whoever is there already keeps his place. */
const mergeIds = (before: string[], after: string[], present: string[]) => [
  ...new Set([...without(present, without(before, after)), ...without(after, before)]),
];

const eachRole = (restrictionOf: (role: MemberRole) => Restriction): Members => ({
  readerRestriction: restrictionOf("readerRestriction"),
  authorRestriction: restrictionOf("authorRestriction"),
  ownerRestriction: restrictionOf("ownerRestriction"),
});
