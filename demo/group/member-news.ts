/*
 * Compares who was named in a group before a change with who is named after it, and announces each
 * difference in the group as a message of its own. The caller hands over both states, so the
 * earlier one has to be taken before the change.
 */
import type { Group } from "../../app/common/groups/group";
import { unite } from "../../app/common/users/restriction";
import { messagesOf } from "../message/messages";
import type { World } from "../world";

type Members = Pick<Group, "readerRestriction" | "authorRestriction" | "ownerRestriction">;

/** Tells a group who has come, who owns it now and who has gone. */
export function tellOfMembers(
  world: World,
  { id: groupId, ...before }: Members & { id: string },
  after: Members,
  lastModifiedBy: string,
): void {
  const tell = (type: string, memberIds: string[]) => {
    for (const memberId of memberIds) {
      const content = { type, value: { memberId, lastModifiedBy } };
      messagesOf(world).announce(groupId, lastModifiedBy, content);
    }
  };
  const [those, these] = [namedIn(before), namedIn(after)];
  const owners = (members: Members) => members.ownerRestriction.userIds;
  // If a owned the group and b read it, and now b owns it and c reads it, then c has joined, b is
  // a new owner and a has gone. An owner who becomes a reader causes no message.
  tell("GROUP_INVITATION_JOINED", without(these, those));
  tell("GROUP_ADMIN_ADDED", without(owners(after), owners(before)));
  tell("GROUP_MEMBER_REMOVED", without(those, these));
}

const without = (ids: string[], others: string[]) => ids.filter((id) => !others.includes(id));

/**
 * Only people named by their own id count. Those who come or go through a user group are not
 * announced.
 */
const namedIn = ({ readerRestriction, authorRestriction, ownerRestriction }: Members) =>
  unite([readerRestriction, authorRestriction, ownerRestriction]).userIds;
