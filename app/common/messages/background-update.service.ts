/*
 * Turns calls about events and members into notices on appEvents. Two functions build the methods,
 * each bound to the name of one notice. Those about events first look up the person's name and so
 * emit later, while those about members emit at once.
 */
import { appEvents } from "@/base/events/app-events";
import { UserCacheService } from "@/common/users/user-cache.service";
import { inject } from "@/registry";

type EventNotices = Record<
  | "update:event-new"
  | "update:event-updated"
  | "update:event-finalized"
  | "update:event-deleted"
  | "update:event-user-has-voted"
  | "update:event-user-has-changed-participation",
  /** The name is that of the person who has changed the event. */
  { groupId: string; eventId: string; userDisplayName: string }
>;

type MemberNotices = Record<
  | "update:members-changed"
  | "update:current-user-is-owner-now"
  | "update:current-user-was-removed-from-group"
  | "update:group-was-trashed",
  { userId: string; groupId: string; creationDate?: number }
>;

/**
 * Adds the names and payloads above to the type of appEvents, so that emit and on are checked
 * against them. A new notice has to be entered in one of the two records first.
 */
declare module "@/base/events/app-events" {
  interface AppEvents extends EventNotices, MemberNotices {}
}

/**
 * Passes on what the system messages of a chat say of events and members, to whoever shows them and
 * listens with `appEvents.on`.
 */
export class BackgroundUpdateService {
  notifyAboutEventNew = aboutEvent("update:event-new");
  notifyAboutEventUpdated = aboutEvent("update:event-updated");
  notifyAboutEventFinalized = aboutEvent("update:event-finalized");
  notifyAboutEventDeleted = aboutEvent("update:event-deleted");
  notifyAboutEventUserHasVoted = aboutEvent("update:event-user-has-voted");
  notifyAboutEventUserHasChangedParticipation = aboutEvent(
    "update:event-user-has-changed-participation",
  );

  notifyAboutChangedMembers = aboutMember("update:members-changed");
  notifyAboutCurrentUserIsOwnerNow = aboutMember("update:current-user-is-owner-now");
  notifyAboutCurrentUserWasRemovedFromGroup = aboutMember(
    "update:current-user-was-removed-from-group",
  );
  notifyAboutTrashedGroup = aboutMember("update:group-was-trashed");
}

/**
 * The services are injected at each call, not when the method is built. Two calls may emit in
 * another order than they were made if the first lookup takes longer.
 */
function aboutEvent(name: keyof EventNotices) {
  return async (eventId: string, userId: string, groupId: string) => {
    // A failed lookup must not swallow the notice, so it counts as a person who was not found and
    // the name becomes "unknown".
    const user = await inject(UserCacheService)
      .getUser(userId)
      .catch(() => undefined);
    const userDisplayName = user?.smallProfile.userDisplayName ?? "unknown";
    appEvents.emit(name, { groupId, eventId, userDisplayName });
  };
}

/**
 * The ids come in another order here than above: the person first, then the group. Both are
 * strings, so the compiler would not notice a swap.
 */
function aboutMember(name: keyof MemberNotices) {
  return (userId: string, groupId: string, creationDate?: number) =>
    appEvents.emit(name, { userId, groupId, creationDate });
}
