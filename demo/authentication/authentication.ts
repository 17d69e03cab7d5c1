/*
 * Signs people in, either with a password or with a token that the identity provider has put into
 * world.companyLogins, and answers with a token of the app. Wrong passwords and locks are kept on
 * the user itself, so they outlast a single request.
 */
import type { SignInData } from "../../app/common/sign-in/auth-data.service";
import type { Service } from "../server";
import { makeToken } from "../token";
import { maySignIn } from "../user/users";

const MOST_ATTEMPTS = 5;
const LOCKED_MINUTES = 15;
const UNKNOWN_COMPANY = "message: [VELUND_API_3100] Unsupported context";

export const authentication: Service = (app, world) => {
  app.post<{ Body: SignInData }>("/login", async (request, reply) => {
    const { tenantKey, body } = request;
    const { username, mobilePhoneNumber, password } = body;
    if (!world.company(tenantKey)) return reply.code(403).send({ message: UNKNOWN_COMPANY });
    const user = world.users.find(
      (candidate) =>
        candidate.tenantKey === tenantKey &&
        maySignIn(candidate) &&
        (username
          ? [candidate.username, candidate.mobilePhoneNumber].includes(username.toLowerCase())
          : candidate.mobilePhoneNumber === mobilePhoneNumber),
    );
    if (!user) return reply.code(401).send({ message: "Wrong name or password" });
    // This comes before the password check, so even the right password is refused during a lock,
    // and attempts meanwhile do not count.
    if (user.lockedUntil > Date.now()) return reply.code(403).send(locked(user.lockedUntil));

    if (user.password !== password) {
      user.wrongPasswords++;
      if (user.wrongPasswords < MOST_ATTEMPTS) {
        return reply.code(401).send({ message: "Wrong name or password" });
      }
      // The fifth wrong password locks; counting from zero again gives five new attempts
      // afterwards.
      user.wrongPasswords = 0;
      user.lockedUntil = Date.now() + LOCKED_MINUTES * 60_000;
      return reply.code(403).send(locked(user.lockedUntil));
    }
    user.wrongPasswords = 0;
    return reply.header("X-AUTH-TOKEN", makeToken(user, world)).send({});
  });

  const known = new Set<string>();
  app.post<{ Body: { token: string; tenantKey: string } }>(
    "/login/outbound/authentication",
    async ({ body }, reply) => {
      const user = world.user(world.companyLogins.get(body.token) ?? "");
      // Deleted before the checks, so a token works once, even if the sign-in then fails.
      world.companyLogins.delete(body.token);
      if (user?.tenantKey !== body.tenantKey || !maySignIn(user)) return reply.code(401).send();
      const firstLogin = !known.has(user.id);
      known.add(user.id);
      return { token: makeToken(user, world), firstLogin };
    },
  );
};

function locked(until: number) {
  // Rounded up: 14 minutes and 10 seconds left are told as 15, and the last seconds as 1.
  const lockedInMinutes = Math.ceil((until - Date.now()) / 60_000);
  const details = { lockedInMinutes, maxAttemptsAllowed: MOST_ATTEMPTS };
  return { message: "Locked", status: { details } };
}
