/*
 * Turns calls about group events into HTTP requests below ROOT and keeps nothing between them. On
 * create and update the state decides the shape: a poll goes over whole, while a finalized event
 * is rebuilt with its date and place in objects of their own. Publishing, canceling, voting and
 * the like share one private method, and differ only in the end of the address and in the body.
 */
import { BaseUrl } from "@/base/requests/base-url";
import { HttpClient, orGone } from "@/base/requests/http-client";
import { path } from "@/base/requests/path";
import { UserService } from "@/base/session/user.service";
import { inject } from "@/registry";
import type { CheckInResult, GroupEvent, Notice, UserParticipation } from "./group-event";

const ROOT = BaseUrl.event;

interface EventsSinceLastUpdate {
  /** Of the back end's own kind; it wants it back with the next question. */
  lastUpdate: string;
  userEventResponse: GroupEvent[];
}

/** The calls of the event service. */
export class EventDataService {
  private readonly http = inject(HttpClient);
  private readonly user = inject(UserService);

  load(groupId: string, eventId: string): Promise<GroupEvent> {
    return this.http.get(path`${ROOT}${eventId}/group/${groupId}`);
  }

  loadEvents(groupId: string): Promise<GroupEvent[]> {
    return this.http.get(path`${ROOT}group/${groupId}/future`);
  }

  loadArchivedEvents(groupId: string): Promise<GroupEvent[]> {
    return this.http.get(path`${ROOT}group/${groupId}/archive`);
  }

  /** What has changed since then in all groups of the person; without a value, everything. */
  loadEventsSinceLastUpdate(lastUpdate?: string): Promise<EventsSinceLastUpdate> {
    // The value is encoded here because the query is appended outside the path template. A zone
    // such as "+0000" becomes "%2B0000"; a bare plus could be read as a space.
    const query = lastUpdate ? `?lastUpdate=${encodeURIComponent(lastUpdate)}` : "";
    return this.http.get(path`${ROOT}user/${this.user.getUserId()}` + query);
  }

  create(event: GroupEvent): Promise<GroupEvent> {
    const { groupId, state, ...fields } = event;
    if (state === "VOTE") {
      // The back end gives it both.
      const poll = { ...event, id: undefined, lastModified: undefined };
      // The body keeps groupId and state along with the options to vote on; only the two keys set
      // to undefined fall away in JSON.
      return this.http.post(path`${ROOT}group/${groupId}`, poll);
    }
    // Any state but "VOTE" ends here. The event starts as a draft whatever its own published says,
    // and groupId stands only in the address.
    return this.http.post(path`${ROOT}group/${groupId}/final`, {
      ...sharedFields(fields),
      date: { date: event.selectedDate, end: event.selectedEnd },
      location: { location: event.selectedLocation },
      published: false,
    });
  }

  update(event: GroupEvent, notice: Notice): Promise<GroupEvent> {
    const { id, groupId, state } = event;
    const address = path`${ROOT}${id}/group/${groupId}`;
    // The notice is spread last, so its notify and message would win over fields of the same name.
    // Unlike in create, id and lastModified go along.
    if (state === "VOTE") return this.http.put(address, { ...event, ...notice });
    return this.http.put(`${address}/finalization/selection`, {
      ...sharedFields(event),
      selectedDate: { id: null, date: event.selectedDate, end: event.selectedEnd },
      selectedLocation: { id: null, location: event.selectedLocation },
      ...notice,
    });
  }

  publish(event: GroupEvent, notice: Notice): Promise<GroupEvent> {
    return this.change(event, "publication", notice);
  }

  cancel(event: GroupEvent, notice: Notice): Promise<GroupEvent> {
    return this.change(event, "cancellation", notice);
  }

  moveToTrash(event: GroupEvent, notice: Notice): Promise<unknown> {
    // The result is typed unknown, so callers can't count on getting an event back.
    return orGone(this.change(event, "trash", { markedAsTrash: true, ...notice }));
  }

  /** The options that the person has voted for; those that are not named count as answered with no. */
  vote(event: GroupEvent, dateIds: string[], locationIds: string[]): Promise<GroupEvent> {
    // The ids ["d1", "d2"] become [{ id: "d1" }, { id: "d2" }]; an empty list stays in the body as
    // [].
    const votes = (ids: string[]) => ids.map((id) => ({ id }));
    const body = { dateVotes: votes(dateIds), locationVotes: votes(locationIds) };
    return this.change(event, "voting", body);
  }

  finalize(
    event: GroupEvent,
    chosen: { possibleEventDateId: string; possibleLocationId?: string },
    notice: Notice,
  ): Promise<GroupEvent> {
    return this.change(event, "finalization", { ...chosen, ...notice });
  }

  saveUserParticipation(event: GroupEvent, answer: UserParticipation): Promise<GroupEvent> {
    return this.change(event, "userparticipation", answer);
  }

  /** For whoever shows the ticket of that person at the door. */
  checkIn({ id, groupId }: GroupEvent, userId: string): Promise<CheckInResult> {
    return this.http.put(path`${ROOT}${id}/group/${groupId}/usercheckin`, { userId });
  }

  /** Answers the text of a calendar file. */
  loadIcsFile({ id, groupId }: GroupEvent): Promise<string> {
    // Without "as const" the type of "text" would widen to string.
    const config = { headers: { Accept: "text/calendar" }, responseType: "text" as const };
    return this.http.get(path`${ROOT}${id}/group/${groupId}/ical`, config);
  }

  /**
   * Only id and groupId are taken from the event. Other fields that a caller has changed on it are
   * not sent unless they are in the body.
   */
  private change({ id, groupId }: GroupEvent, what: string, body: object): Promise<GroupEvent> {
    return this.http.put(path`${ROOT}${id}/group/${groupId}/${what}`, body);
  }
}

/**
 * Picks what create and update send alike for a finalized event. A new field has to be added here
 * to reach the back end that way; polls bypass this list.
 */
function sharedFields(event: Partial<GroupEvent>) {
  const { name, description, documentGalleryIds, options, price, reminder } = event;
  return { name, description, documentGalleryIds, options, price, reminder };
}
