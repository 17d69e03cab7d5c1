import type { Calendar, CalendarEntry } from "../../app/common/calendars/calendar";
import { signedIn } from "../rights";
import type { Service } from "../server";
import { calendarsOf } from "./calendars";

type InCalendar = { Params: { id: string } };
type InEntry = { Params: { id: string; entryId: string } };

/** The calendars of the content service. */
export const calendar: Service = (app, world) => {
  const calendars = calendarsOf(world);
  world.grants.push((user) => calendars.rightsOf(user));

  app.get("/calendar/public", async ({ tenantKey }) => calendars.publicOf(tenantKey));

  void app.register(async (members) => {
    members.addHook("preHandler", signedIn);
    members.get("/calendar", async ({ user }) => calendars.of(user!));

    members.get("/calendar/admin", async ({ user }, reply) =>
      user!.admin ? calendars.all(user!) : reply.code(403).send(),
    );

    members.post<{ Body: Calendar }>("/calendar", async ({ user, body }) =>
      calendars.create(body, user!),
    );

    members.put<InCalendar & { Body: { favorite: boolean } }>(
      "/calendar/:id/favorite",
      async ({ user, params, body }, reply) =>
        calendars.mark(params.id, user!, body.favorite) ?? reply.code(404).send(),
    );

    members.register(async (owners) => {
      owners.addHook<InCalendar>("preHandler", async ({ user, params }, reply) => {
        if (!calendars.mayManage(params.id, user!)) return reply.code(403).send();
      });
      owners.put<InCalendar & { Body: Calendar }>("/calendar/:id", async ({ user, params, body }) =>
        calendars.update(params.id, body, user!),
      );
      owners.delete<InCalendar>("/calendar/:id", async ({ params }) => calendars.delete(params.id));
    });

    members.register(async (authors) => {
      authors.addHook<InCalendar>("preHandler", async ({ user, params }, reply) => {
        if (!calendars.mayWrite(params.id, user!)) return reply.code(403).send();
      });
      authors.post<InCalendar & { Body: CalendarEntry }>(
        "/calendar/:id/entry",
        async ({ user, params, body }) => calendars.addEntry(params.id, body, user!),
      );
      authors.put<InEntry & { Body: CalendarEntry }>(
        "/calendar/:id/entry/:entryId",
        async ({ user, params, body }) =>
          calendars.changeEntry(params.id, { ...body, entryId: params.entryId }, user!),
      );
      authors.delete<InEntry>("/calendar/:id/entry/:entryId", async ({ user, params }) =>
        calendars.deleteEntry(params.id, params.entryId, user!),
      );
    });
  });
};
