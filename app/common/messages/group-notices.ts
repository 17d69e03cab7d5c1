/*
 * Turns a group's system messages into calls on BackgroundUpdateService, so that whoever listens
 * there learns of changed events, votes and members. One message is read into a type and a value;
 * event types are looked up in a table first, the others are compared one after the other. Many
 * branches stay silent when the person signed in here caused the change.
 */
import { UserService } from "@/base/session/user.service";
import { inject } from "@/registry";
import { BackgroundUpdateService } from "./background-update.service";
import type { Message } from "./message";
import { readSystemMessage } from "./system-message";

interface Value {
  id: string;
  eventId: string;
  userId: string;
  memberId: string;
  lastModifiedBy: string;
}

const EVENT_NOTICES = {
  EVENT_NEW: "notifyAboutEventNew",
  EVENT_UPDATED_VOTE: "notifyAboutEventUpdated",
  EVENT_UPDATED_FINALIZED: "notifyAboutEventUpdated",
  EVENT_FINALIZED: "notifyAboutEventFinalized",
  EVENT_CANCELED: "notifyAboutEventUpdated",
  EVENT_DELETED: "notifyAboutEventDeleted",
} as const;

/** Tells the rest of the app what the back end says in a group of its events and members. */
export function passOnNotice(groupId: string, message: Message): void {
  // Where nothing can be read, the type is empty and the value is missing, so the next check ends
  // it.
  const { type = "", value } = readSystemMessage(message) ?? {};
  if (!value || typeof value !== "object") return;
  const { id, eventId, userId, memberId, lastModifiedBy } = value as Value;
  const notices = inject(BackgroundUpdateService);
  const me = inject(UserService).getUserId();
  const changed = (member: string) =>
    notices.notifyAboutChangedMembers(member, groupId, message.creationDate);

  // Exact names go first: EVENT_UPDATED_FINALIZED is found here, while the longer names with a
  // participation state fall through to the prefix check below.
  if (type in EVENT_NOTICES) {
    const notice = EVENT_NOTICES[type as keyof typeof EVENT_NOTICES];
    // These types carry the event in `id`; votes and participation carry it in `eventId`.
    if (lastModifiedBy !== me) void notices[notice](id, lastModifiedBy, groupId);
  } else if (type === "EVENT_UPDATED_VOTE_POLL") {
    if (userId !== me) void notices.notifyAboutEventUserHasVoted(eventId, userId, groupId);
  } else if (type.startsWith("EVENT_UPDATED_FINALIZED_PARTICIPATION_STATE_")) {
    if (userId !== me) {
      void notices.notifyAboutEventUserHasChangedParticipation(eventId, userId, groupId);
    }
  } else if (type === "GROUP_INVITATION") changed(userId);
  else if (type === "GROUP_UPDATED" && lastModifiedBy !== me) changed(lastModifiedBy);
  else if (type === "GROUP_INVITATION_JOINED" && lastModifiedBy !== me) changed(memberId);
  else if (type === "GROUP_ADMIN_ADDED") {
    if (lastModifiedBy !== me) changed(memberId);
    if (memberId === me) notices.notifyAboutCurrentUserIsOwnerNow(memberId, groupId);
  } else if (type === "GROUP_MEMBER_REMOVED") {
    // The person's own removal is passed on whoever caused it, that of another member only if
    // somebody else did.
    if (memberId === me) notices.notifyAboutCurrentUserWasRemovedFromGroup(memberId, groupId);
    else if (lastModifiedBy !== me) changed(memberId);
  } else if (type === "GROUP_TRASHED" && lastModifiedBy !== me) {
    notices.notifyAboutTrashedGroup(lastModifiedBy, groupId);
  }
}
