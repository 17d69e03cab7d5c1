/*
 * Keeps one feed address for each person, with the choice of what it covers. Both routes go by the
 * signed-in person, not by the id in the path.
 */
import { randomUUID } from "node:crypto";
import type { UserCalendarFeed } from "../../app/common/users/user";
import { ofWorld } from "../of-world";
import { signedIn } from "../rights";
import type { Service } from "../server";

const feedsOf = ofWorld(() => new Map<string, UserCalendarFeed>());

type Changes = Omit<UserCalendarFeed, "url"> & { resetEnabled: boolean };

/** The secret addresses under which calendar programs would find people's dates. Nothing is served there. */
export const calendarFeed: Service = (app, world) => {
  const feeds = feedsOf(world);
  app.addHook("preHandler", signedIn);

  app.get("/:userId/feed/calendar", async ({ user }, reply) => {
    // There is no feed until the first PUT has made one.
    return feeds.get(user!.id) ?? reply.code(409).send();
  });

  app.put<{ Body: Changes }>("/:userId/feed/calendar", async ({ user, body, hostname }) => {
    const { resetEnabled, groupEnabled, companyEnabled } = body;
    const old = feeds.get(user!.id)?.url;
    // Changing the choices keeps the address; only a reset, or the first call, makes a new one.
    const url = old && !resetEnabled ? old : `https://${hostname}/feed/${randomUUID()}.ics`;
    const feed = { url, groupEnabled, companyEnabled };
    feeds.set(user!.id, feed);
    return feed;
  });
};
