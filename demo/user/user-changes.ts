/*
 * Registers the calls that change people: their profile, their account and rights, and their
 * presence. Calls that may concern somebody else look up the person in the address and check the
 * tenant and the asking person's role. The personal ones act on whoever is signed in and do not
 * read the id in the address. Changes to a person go through `change` or `removeUser`, which also
 * renew the time of the last change; blocked people are kept apart, by who blocks them.
 */
import type { FastifyInstance, FastifyReply, FastifyRequest } from "fastify";
import type { TenantProperties } from "../../app/base/tenant/tenant-properties";
import type { PresenceSchedule, User } from "../../app/common/users/user";
import { setIn } from "../lists";
import type { Service } from "../server";
import type { World } from "../world";
import { change, recordFor } from "./people";
import { removeUser } from "./remove-user";

interface OfUser {
  Params: { userId: string };
}
interface Switch extends OfUser {
  Body: { enabled: boolean };
}

/** The calls that change a person. */
export const userChanges: Service = (app, world) => {
  addProfileCalls(app, world);
  addAccountCalls(app, world);
  addPresenceCalls(app, world);
};

function addProfileCalls(app: FastifyInstance, world: World): void {
  app.put<OfUser & { Body: Partial<User> }>("/:userId/profile", async (request, reply) => {
    const user = world.user(request.params.userId);
    const asking = request.user!;
    // An unknown person, one of another tenant and a deleted one all get the same answer.
    if (user?.tenantKey !== asking.tenantKey || user.state === "DELETED") {
      return reply.code(404).send();
    }
    if (user !== asking && !asking.admin && !asking.superior) return reply.code(403).send();
    // A cleared value arrives as a missing one.
    for (const { customFieldId, enabled } of world.profileFields(user)) {
      // The old values have to go before the body is merged, since merging alone would keep
      // whatever the body leaves out. Fields that are not enabled keep theirs.
      if (enabled) delete user[`custom${customFieldId}`];
    }
    const { username, mobilePhoneNumber } = request.body;
    // The user name doubles as the email. The phone number is named although the body is spread,
    // so that a missing one overwrites the old with undefined.
    change(user, {
      ...request.body,
      mobilePhoneNumber,
      email: username,
      emailExists: Boolean(username),
      mobilePhoneNumberExists: Boolean(mobilePhoneNumber),
    });
    return {};
  });

  // From the end of the address to what its body changes. Each entry becomes a call below, and one
  // that returns an empty object still renews the time of the last change.
  const own: Record<string, (body: Record<string, never>) => Partial<User>> = {
    language: ({ language }) => ({ language }),
    "language/translation": ({ language }) => ({ languageTranslation: language }),
    // The whole body is stored in place of the earlier properties, not merged with them.
    frontendproperties: (frontendProperties) => ({
      frontendProperties: frontendProperties as never,
    }),
    timezone: ({ timezone }) => ({ timezone }),
    tos: () => ({ tosRequired: false }),
    // The demo sends nothing to phones.
    devicetoken: () => ({}),
    "devicetoken/invalid": () => ({}),
  };
  for (const [path, changes] of Object.entries(own)) {
    app.put<{ Body: Record<string, never> }>(`/:userId/${path}`, async (request) => {
      change(request.user!, changes(request.body));
      return {};
    });
  }
  app.delete("/:userId/language/translation", async (request) => {
    // `Object.assign` copies undefined too, so this does take the language away.
    change(request.user!, { languageTranslation: undefined });
    return {};
  });

  app.put<{ Body: { customFieldId: string; value: string } }>(
    "/customfield/validate",
    async (request, reply) => {
      const { customFieldId, value } = request.body;
      // Only answers whether the value is free, and stores nothing.
      return world.isTaken(customFieldId, value, request.user!) ? reply.code(409).send() : {};
    },
  );
}

function addAccountCalls(app: FastifyInstance, world: World): void {
  /** For changes that administrators make, and superiors where their company lets them. */
  const allowed = (superiorsMay: (company: TenantProperties) => boolean | undefined) => ({
    preHandler: async (request: FastifyRequest<OfUser>, reply: FastifyReply) => {
      const { admin, superior, tenantKey } = request.user!;
      const isAllowed = admin || (superior && superiorsMay(world.company(tenantKey)!.properties));
      const user = world.user(request.params.userId);
      // The role is checked before the person, so those without the right get 403 whether or not
      // the person exists. After either reply the handler does not run, which is why handlers can
      // count on the person being there.
      if (!isAllowed) await reply.code(403).send();
      else if (user?.tenantKey !== tenantKey || user.state === "DELETED") {
        await reply.code(404).send();
      }
    },
  });

  const addSwitch = (
    path: string,
    superiorsMay: Parameters<typeof allowed>[0],
    changes: (enabled: boolean) => Partial<User>,
  ) =>
    app.put<Switch>(`/:userId/${path}`, allowed(superiorsMay), async ({ params, body }) => {
      change(world.user(params.userId)!, changes(body.enabled));
      return {};
    });

  // The switch is turned round: `enabled: true` in the body locks the person, whose own `enabled`
  // becomes false. Either way `lockedSelf` is cleared, as the lock is no longer the person's own
  // doing.
  addSwitch(
    "lock",
    ({ deactivateUserSuperiorEnabled }) => deactivateUserSuperiorEnabled,
    (isLocked) => ({ enabled: !isLocked, lockedSelf: false }),
  );
  // Superiors may never do this; only administrators pass the check.
  addSwitch(
    "admin",
    () => false,
    (admin) => ({ admin }),
  );
  // Superiors may do this whatever their company has set.
  addSwitch(
    "role/superior",
    () => true,
    (superior) => ({ superior }),
  );
  const remove = allowed(({ deleteUserSuperiorEnabled }) => deleteUserSuperiorEnabled);
  app.delete<OfUser>("/:userId/profile", remove, async ({ params }) => {
    removeUser(world, world.user(params.userId)!);
    return {};
  });

  // This only locks, whatever the body says. The `lock` call or an import's ACTIVATE enables the
  // person again.
  app.put<Switch>("/:userId/lockme", async (request) => {
    change(request.user!, { enabled: false, lockedSelf: true });
    return {};
  });

  app.put<{ Body: { blockedUserId: string; blockedEnabled: boolean } }>(
    "/:userId/blocked",
    async (request) => {
      const { blockedUserId, blockedEnabled } = request.body;
      setIn(world.blockedBy(request.user!.id), blockedUserId, blockedEnabled);
      return {};
    },
  );
}

function addPresenceCalls(app: FastifyInstance, world: World): void {
  app.put<{ Body: { until: string } }>("/:userId/presence/pause", async (request) => {
    const user = request.user!;
    // The schedule and the details setting are carried over, because `presence` is replaced as a
    // whole.
    change(user, { presence: { ...user.presence, pause: request.body } });
    return recordFor(user, user, world);
  });

  app.delete("/:userId/presence/pause", async (request) => {
    const user = request.user!;
    const { schedule, detailsEnabled } = user.presence ?? {};
    const tomorrow = new Date();
    // Hour 24 rolls over to the coming midnight in the server's time zone: at 15:00 on the 4th it
    // gives 00:00 on the 5th.
    tomorrow.setHours(24, 0, 0, 0);
    // Else the schedule would make the person absent again at once.
    const availableUntil = tomorrow.toISOString();
    // The pause ends by being left out of the new object. A person without a schedule does not get
    // one.
    change(user, {
      presence: { detailsEnabled, schedule: schedule && { ...schedule, availableUntil } },
    });
    return {};
  });

  app.put<{ Body: PresenceSchedule }>("/:userId/presence/schedule", async (request) => {
    const user = request.user!;
    // Replaces the whole schedule, so an `availableUntil` from an ended pause is gone unless the
    // body brings it along.
    change(user, { presence: { ...user.presence, schedule: request.body } });
    return recordFor(user, user, world);
  });
}
