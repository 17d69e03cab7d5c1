/*
 * Gives somebody a new password in three calls: ask for a code, trade the code for a confirmation
 * id, and send that id with the password. What links the calls is the entry in
 * world.passwordCodes, found first by its code and then by its confirmationId.
 */
import type { LoginName } from "../../app/common/contact/login-name";
import { refusalOf } from "../authentication/passwords";
import { forVisitors } from "../rights";
import type { Service } from "../server";
import { makeToken } from "../token";
import { maySignIn } from "./users";

/** The calls for people who have forgotten their password. */
export const userPasswords: Service = (app, world) => {
  app.post<{ Body: LoginName }>("/newpassword", forVisitors, async (request, reply) => {
    const user = world.owner(request.tenantKey, request.body);
    // Unknown, deactivated and unconfirmed people get the same answer, and no code is sent.
    if (!user || !maySignIn(user)) return reply.code(404).send();
    world.passwordCodes.send(user, request.body);
    return {};
  });

  app.put<{ Body: { code: string } }>("/changepassword/check", forVisitors, (request, reply) => {
    const entry = world.passwordCodes.find({ code: request.body.code.toUpperCase() });
    return reply.code(entry ? 200 : 409).send({ confirmationId: entry?.confirmationId });
  });

  app.post<{ Body: { password: string; confirmationId: string } }>(
    "/changepassword/confirmation",
    forVisitors,
    async (request, reply) => {
      const { password, confirmationId } = request.body;
      const user = world.passwordCodes.find({ confirmationId })?.user;
      if (!user) return reply.code(409).send();
      // Judged before the entry is forgotten, so that a refused password does not use it up.
      const refusal = refusalOf(password, world.company(user.tenantKey)!);
      if (refusal) return reply.code(400).send(refusal);
      world.passwordCodes.forget(user);
      // An earlier lock must not outlast the new password, so the count and the lock go back to 0.
      Object.assign(user, { password, wrongPasswords: 0, lockedUntil: 0 });
      return reply.header("X-AUTH-TOKEN", makeToken(user, world)).send({});
    },
  );
};
