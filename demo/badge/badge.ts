/*
 * Lets signed-in people fetch their badges and history and take badges away by reading. The calls
 * that mark something as read differ only in which entries they cover, so their routes are built
 * from a table of paths and conditions. The state itself lies in the badges of the world, which
 * other services fill.
 */
import type { FastifyRequest } from "fastify";
import type { BadgeHistoryEntry } from "../../app/common/badges/badge";
import { signedIn } from "../rights";
import type { Service } from "../server";
import { badgesOf } from "./badges";

type Ids = Record<string, string>;

/** What each call says that the person has seen. */
const READS: Record<string, (entry: BadgeHistoryEntry, ids: Ids) => boolean> = {
  "group/:id/type/:type": (entry, ids) => isOf("group", entry, ids) && isType(entry, ids),
  "group/:id/event/:item": (entry, ids) => isOf("group", entry, ids) && isItem(entry, ids),
  "group/:id/document/:item": (entry, ids) => isOf("group", entry, ids) && isItem(entry, ids),
  "channel/:id/type/:type": (entry, ids) => isOf("channel", entry, ids) && isType(entry, ids),
  "channel/:id/article/:item/all": (entry, ids) =>
    isOf("channel", entry, ids) && isItem(entry, ids),
  "task-container/:id/task/:item": (entry, ids) =>
    isOf("taskContainer", entry, ids) && isItem(entry, ids),
  "template/:id/type/:type": (entry, ids) => isOf("form", entry, ids) && isType(entry, ids),
  "template/:id/form/:item": (entry, ids) => isOf("form", entry, ids) && isItem(entry, ids),
  "dispatch/mapping/:id/entry/:item": (entry, ids) =>
    isOf("dispatch", entry, ids) && isItem(entry, ids),
  "dispatch/mapping": ({ topType }) => topType === "dispatch",
};

export const badge: Service = (app, world) => {
  const badges = badgesOf(world);
  app.addHook("preHandler", signedIn);
  // Must come after signedIn, as it needs the user. A path without userId, such as /user/reset,
  // passes; for the id of somebody else the reply is sent here and the handler does not run.
  app.addHook("preHandler", async ({ params, user }: FastifyRequest, reply) => {
    const { userId } = params as Ids;
    if (userId && userId !== user!.id) await reply.code(403).send();
  });

  app.get("/user/:userId", async ({ user }) => badges.answerFor(user!.id));
  app.get("/user/:userId/history", async ({ user }) => badges.historyFor(user!.id));
  app.put("/user/:userId/history/lastdisplay", async ({ user }) => {
    badges.look(user!.id);
    return {};
  });
  app.put("/user/reset", async ({ user }) => {
    badges.readAll(user!.id);
    // The new state goes back at once, so the caller needs no second request.
    return badges.answerFor(user!.id);
  });
  app.put<{ Params: { id: string }; Body: { groupUnread: boolean } }>(
    "/user/:userId/group/:id/groupunread",
    async ({ params, body, user }) => {
      badges.markGroup(user!.id, params.id, "unreadGroups", body.groupUnread);
      return {};
    },
  );
  for (const [path, isSeen] of Object.entries(READS)) {
    app.delete<{ Params: Ids }>(`/user/:userId/${path}`, async ({ params, user }) => {
      // Whether a group counts as seen is kept apart from the entries, so reading the entries
      // alone would leave it unseen.
      if (params.type === "MEMBER_NEW") badges.markGroup(user!.id, params.id!, "seenGroups");
      badges.read(user!.id, (entry) => isSeen(entry, params));
      return {};
    });
  }
};

const isOf = (topType: string, entry: BadgeHistoryEntry, { id }: Ids) =>
  entry.topType === topType && entry.topId === id;
/**
 * The parent counts, too: reading an item also reads the news that hang below it.
 */
const isItem = (entry: BadgeHistoryEntry, { item }: Ids) =>
  entry.id === item || entry.parentId === item;
/**
 * The path has another spelling than the entries: "messageNew" becomes "message_New" and then
 * "MESSAGE_NEW".
 */
const isType = ({ type }: BadgeHistoryEntry, ids: Ids) =>
  type.replace(/[A-Z]/g, "_$&").toUpperCase() === ids.type;
