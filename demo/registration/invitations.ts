/*
 * Lets signed-in people whom the company permits add newcomers, remind them and read their codes.
 * All three calls pass the same two checks first. An invited person is among the world's users at
 * once and has a registration, from which the later calls take the same code.
 */
import type { preHandlerAsyncHookHandler } from "fastify";
import type { Invitee } from "../../app/common/registration/registration-data.service";
import { isAllowed, signedIn } from "../rights";
import type { Service } from "../server";
import { change } from "../user/people";
import { makeNewcomer } from "../user/users";

/** The calls of those who invite others. */
export const invitations: Service = (app, world) => {
  const { registrations } = world;
  const mayInvite: preHandlerAsyncHookHandler = async ({ user }, reply) => {
    const { inviteNotRegisteredUsersProtection } = world.company(user!.tenantKey)!.properties;
    // Awaiting the reply finishes it here, so the handler does not run.
    if (!isAllowed(user!, inviteNotRegisteredUsersProtection)) await reply.code(403).send();
  };
  // The order counts: `mayInvite` reads the user without a check of its own.
  const preHandler = [signedIn, mayInvite];

  app.post<{ Body: Invitee }>("/appinvitation", { preHandler }, async (request, reply) => {
    const { email, mobilePhoneNumber, ...invitee } = request.body;
    const { tenantKey } = request.user!;
    const name = { username: email, mobilePhoneNumber };
    if (world.owner(tenantKey, name)) return reply.code(409).send();
    const user = makeNewcomer(tenantKey, invitee);
    // With neither address nor number, `sendCode` gets no name and the code goes out as a letter.
    const isReachable = Boolean(email ?? mobilePhoneNumber);
    change(user, {
      ...invitee,
      ...name,
      email,
      emailExists: email !== undefined,
      mobilePhoneNumberExists: mobilePhoneNumber !== undefined,
      invitationSent: isReachable,
    });
    // Being in the list already, the person is not added a second time when the password is set.
    world.users.push(user);
    return { userId: user.id, code: registrations.sendCode(user, isReachable ? name : undefined) };
  });

  app.put<{ Body: { userId: string; username?: string } }>(
    "/appinvitation/reminder",
    { preHandler },
    async (request, reply) => {
      const { userId, username } = request.body;
      const user = world.user(userId);
      if (!user) return reply.code(404).send();
      const { mobilePhoneNumber } = user;
      // A name in the request goes before the stored number. After three reminders the answer is
      // false, hence the 409.
      const isSent = registrations.remind(user, username ? { username } : { mobilePhoneNumber });
      return isSent ? {} : reply.code(409).send();
    },
  );

  app.get<{ Params: { userId: string } }>(
    "/confirmation/code/user/:userId",
    { preHandler },
    async (request, reply) => {
      const user = world.user(request.params.userId);
      if (!user) return reply.code(404).send();
      return { code: registrations.codeOf(user) };
    },
  );
};
