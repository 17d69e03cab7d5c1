/*
 * Gives members of a group a role, and merges two people's changes of the roles. Both ways build
 * new members role by role through `eachRole` and leave those they were given as they are. Lists
 * that are merged one by one could put a person into two roles, so the merge takes such people out
 * again.
 */
import { mergeLists } from "@/base/records/lay-over";
import { without } from "@/base/utils/without";
import type { Restriction } from "@/common/users/restriction";
import { type MemberRole, type Members } from "./member-roles";

const ROLES = ["ownerRestriction", "authorRestriction", "readerRestriction"] as const;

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
    // If tom was a reader, becomes an owner here and an author elsewhere, he is in
    // `addedTo("ownerRestriction")`, and so is taken out of the merged authors.
    const addedElsewhere = ROLES.flatMap((other) => (other === role ? [] : addedTo(other)));
    const merge = (list: keyof Restriction & `${string}Ids`) =>
      mergeLists(present[role][list], before[role][list], after[role][list]);
    return {
      userIds: without(merge("userIds"), addedElsewhere),
      userGroupIds: merge("userGroupIds"),
    };
  });
}

const eachRole = (restrictionOf: (role: MemberRole) => Restriction): Members => ({
  readerRestriction: restrictionOf("readerRestriction"),
  authorRestriction: restrictionOf("authorRestriction"),
  ownerRestriction: restrictionOf("ownerRestriction"),
});
