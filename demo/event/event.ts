/*
 * Answers HTTP requests for events and polls and leaves their state to `eventsOf(world)`. The
 * `signedIn` hook runs before the handlers, which rely on `user` being set. Reading, creating,
 * voting and answering sit on the outer level, while later changes sit in an inner scope whose own
 * hook asks for rights in the group. Handlers there pass a message type to `change`, which decides
 * whether the members are told. `toCalendarFile` turns a fixed date into iCalendar text.
 */
import type { GroupEvent, PossibleEventDate } from "../../app/common/group-events/group-event";
import type { Participant } from "../../app/common/group-events/participation";
import { groupsOf } from "../group/groups";
import { signedIn } from "../rights";
import type { Service } from "../server";
import { eventsOf } from "./events";

type InGroup = { Params: { groupId: string } };
type OfEvent = { Params: { id: string; groupId: string } };
/** What the members are told beside what has happened. */
interface Noticed {
  message?: string;
}
type Change = OfEvent & { Body: Noticed };
type Ids = { id: string }[];

/** The events and polls of groups. */
export const event: Service = (app, world) => {
  const events = eventsOf(world);
  app.addHook("preHandler", signedIn);

  app.get<InGroup>("/group/:groupId/future", async ({ user, params }) =>
    events.inGroup(user!, params.groupId, false),
  );
  app.get<InGroup>("/group/:groupId/archive", async ({ user, params }) =>
    events.inGroup(user!, params.groupId, true),
  );
  // `lastUpdate` is a clock time here, which `since` compares with `lastModified` when it comes
  // back in the query. Without one, 0 brings everything the person may see.
  app.get<{ Querystring: { lastUpdate?: string } }>("/user/:userId", async ({ user, query }) => ({
    lastUpdate: String(Date.now()),
    userEventResponse: events.since(user!, Number(query.lastUpdate ?? 0)),
  }));
  app.get<OfEvent>("/:id/group/:groupId", async ({ user, params }, reply) => {
    return events.find(user!, params.id) ?? reply.code(404).send();
  });
  app.get<OfEvent>("/:id/group/:groupId/ical", async ({ user, params }, reply) => {
    const found = events.find(user!, params.id);
    return found ? reply.type("text/calendar").send(toCalendarFile(found)) : reply.code(404).send();
  });

  // The state comes after the body, so a new event on this route is a poll whatever the body says.
  app.post<InGroup & { Body: GroupEvent }>("/group/:groupId", async ({ user, params, body }) =>
    events.create(user!, params.groupId, { ...body, state: "VOTE" }),
  );
  app.post<
    InGroup & {
      Body: Partial<GroupEvent> & { date: PossibleEventDate; location: { location?: string } };
    }
  >("/group/:groupId/final", async ({ user, params, body }) => {
    // The body nests the date and place; the event keeps them flat in three `selected` fields. The
    // empty lists leave nothing to vote on.
    const { date, location, ...fields } = body;
    return events.create(user!, params.groupId, {
      ...fields,
      state: "FINALIZED",
      possibleEventDates: [],
      possibleLocations: [],
      selectedDate: date.date,
      selectedEnd: date.end,
      selectedLocation: location.location,
    });
  });

  app.put<OfEvent & { Body: { dateVotes: Ids; locationVotes: Ids } }>(
    "/:id/group/:groupId/voting",
    async ({ user, params, body }) => {
      const ids = (votes: Ids) => votes.map(({ id }) => id);
      return events.vote(user!, params.id, ids(body.dateVotes), ids(body.locationVotes));
    },
  );
  app.put<OfEvent & { Body: Omit<Participant, "userId"> }>(
    "/:id/group/:groupId/userparticipation",
    async ({ user, params, body }) => events.answer(user!, params.id, body),
  );

  // The rest is for those who may change the event.
  void app.register(async (makers) => {
    // Fastify runs this hook for the routes registered in this scope, so those above stay open to
    // plain members. The right "GA#" with the group's id suffices, as does `mayChange`, but the
    // group must be found in either case.
    makers.addHook<OfEvent>("preHandler", async ({ user, params }, reply) => {
      const groups = groupsOf(world);
      const group = groups.find(user!, params.groupId);
      const isAuthor = groups.rightsOf(user!).includes(`GA#${params.groupId}`);
      if (!group || !(isAuthor || groups.mayChange(user!, group))) return reply.code(403).send();
    });
    makers.put<OfEvent & { Body: GroupEvent & Noticed }>("/:id/group/:groupId", async (request) => {
      const { user, params, body } = request;
      const { name, description, possibleEventDates, possibleLocations, options, reminder } = body;
      const { documentGalleryIds, price } = body;
      // Picked one by one, so that `message` and other fields of the body don't end up in the
      // event. A field the body lacks is undefined here and overwrites the stored value, so
      // clients must send the whole set.
      const changes = {
        name,
        description,
        possibleEventDates,
        possibleLocations,
        options,
        reminder,
        documentGalleryIds,
        price,
      };
      return events.change(user!, params.id, changes, "EVENT_UPDATED_VOTE", body.message);
    });
    makers.put<
      OfEvent & { Body: Partial<GroupEvent> & { selectedDate: PossibleEventDate } & Noticed }
    >("/:id/group/:groupId/finalization/selection", async ({ user, params, body }) => {
      const { name, description, documentGalleryIds, options, price, reminder } = body;
      // The body carries the place as an object, the event as a string.
      const place = body.selectedLocation as unknown as { location?: string };
      const changes = {
        ...{ name, description, documentGalleryIds, options, price, reminder },
        selectedDate: body.selectedDate.date,
        selectedEnd: body.selectedDate.end,
        selectedLocation: place.location,
      };
      return events.change(user!, params.id, changes, "EVENT_UPDATED_FINALIZED", body.message);
    });
    makers.put<Change>("/:id/group/:groupId/publication", async ({ user, params, body }) => {
      // A poll is announced as new, an event with a fixed date as finalized. `change` sets
      // `published` before it tells, so this very step reaches the members.
      const isPoll = events.find(user!, params.id)?.state === "VOTE";
      const type = isPoll ? "EVENT_NEW" : "EVENT_FINALIZED";
      return events.change(user!, params.id, { published: true }, type, body.message);
    });
    makers.put<Change>("/:id/group/:groupId/cancellation", async ({ user, params, body }) =>
      events.change(user!, params.id, { canceled: true }, "EVENT_CANCELED", body.message),
    );
    makers.put<Change>("/:id/group/:groupId/trash", async ({ user, params, body }) =>
      events.change(user!, params.id, { markedAsTrash: true }, "EVENT_DELETED", body.message),
    );
    makers.put<Change & { Body: { possibleEventDateId: string; possibleLocationId?: string } }>(
      "/:id/group/:groupId/finalization",
      async ({ user, params, body }) => events.finalize(user!, params.id, body, body.message),
    );
    // Refusals come back as a `state` in the answer, not as an HTTP error.
    makers.put<OfEvent & { Body: { userId: string } }>(
      "/:id/group/:groupId/usercheckin",
      async ({ params, body }) => events.checkIn(params.id, body.userId),
    );
  });
};

function toCalendarFile({ id, name, selectedDate, selectedEnd }: GroupEvent): string {
  const two = (value = 0) => String(value).padStart(2, "0");
  // Months count from 0: year 2026, month 0, day 5, 9:30 becomes 20260105T093000. The text has no
  // zone, so calendars read it as local time. Without an end, the default makes the end equal to
  // the start.
  const write = (date = selectedDate!) =>
    `${date.year}${two(date.month + 1)}${two(date.day)}T${two(date.hour)}${two(date.minute)}00`;
  return [
    "BEGIN:VCALENDAR",
    "VERSION:2.0",
    "PRODID:-//Corvane//Events//EN",
    "BEGIN:VEVENT",
    `UID:${id}@corvane.example`,
    `SUMMARY:${name.replace(/[\\;,]/g, "\\$&")}`,
    `DTSTART:${write()}`,
    `DTEND:${write(selectedEnd)}`,
    "END:VEVENT",
    "END:VCALENDAR",
  ].join("\r\n");
}
