/*
 * Remembers which notifications people have switched off or on again, and serves the calls to read
 * and set them. A switch is stored under its address, beginning with the person's id. The reading
 * calls put together the same addresses that the writing calls store under, so the two have to be
 * changed together.
 */
import type { FastifyInstance, FastifyReply, FastifyRequest } from "fastify";
import { ofWorld } from "../of-world";
import type { World } from "../world";

/** What people have switched, by the address of the switch. Everything begins switched on. */
const switchesOf = ofWorld(() => new Map<string, boolean>());

/** How the record of all switches calls each of them. */
const FIELDS = {
  pushEnabled: "push",
  emailEnabled: "email",
  rapidGroupPushEnabled: "rapidgroup/push",
  rapidGroupEmailEnabled: "rapidgroup/email",
  channelArticlePushEnabled: "channelarticle/push",
  channelArticleEmailEnabled: "channelarticle/email",
  templateFormPushEnabled: "template/form/push",
  templateFormEmailEnabled: "template/form/email",
};

interface OfGroup {
  Params: { userId: string; groupId: string };
}

export function addNotificationSettings(app: FastifyInstance, world: World): void {
  const switches = switchesOf(world);
  // `??` falls back only for a switch never touched; a stored false stays false.
  const isOn = (place: string) => switches.get(place) ?? true;
  const own = {
    preHandler: async (request: FastifyRequest, reply: FastifyReply) => {
      const { userId } = request.params as { userId: string };
      // Once a reply is sent here, Fastify does not run the handler, so people reach only their
      // own switches.
      if (userId !== request.user!.id) await reply.code(403).send();
    },
  };

  app.get("/:userId/report/daily", own, async ({ user }) => ({
    enabled: isOn(`${user!.id}/report/daily`),
  }));
  app.get("/:userId/notification", own, async ({ user }) =>
    Object.fromEntries(
      Object.entries(FIELDS).map(([name, place]) => [
        name,
        isOn(`${user!.id}/notification/${place}`),
      ]),
    ),
  );
  app.get<OfGroup>("/:userId/notification/group/:groupId", own, async ({ user, params }) => {
    const place = `${user!.id}/notification/group/${params.groupId}`;
    return { pushEnabled: isOn(`${place}/push`), emailEnabled: isOn(`${place}/email`) };
  });

  // Every field of the whole record gets a writing call of its own, so a new entry in `FIELDS` is
  // both read and written.
  const places = ["report/daily", ...Object.values(FIELDS).map((place) => `notification/${place}`)];
  for (const place of [
    ...places,
    "notification/group/:groupId/push",
    "notification/group/:groupId/email",
  ]) {
    app.put<OfGroup & { Body: { enabled: boolean } }>(
      `/:userId/${place}`,
      own,
      async ({ user, params, body }) => {
        // For group g3 and person u1 the key becomes "u1/notification/group/g3/push", just as the
        // group's reading call builds it. Places without the placeholder stay unchanged.
        switches.set(`${user!.id}/${place.replace(":groupId", params.groupId)}`, body.enabled);
        return {};
      },
    );
  }
}
