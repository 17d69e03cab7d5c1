import type { GroupWrapper } from "@/common/groups/group-wrapper";

/** Owners may; in many groups, so may members with more rights. */
export function mayMakeEvents(wrapper?: GroupWrapper): boolean {
  if (!wrapper) return false;
  const { isCurrentUserGroupOwner, isCurrentUserGroupAuthor, group } = wrapper;
  const isAuthor = isCurrentUserGroupAuthor && group.options?.eventCreationByAnyUser;
  return isCurrentUserGroupOwner || Boolean(isAuthor);
}
