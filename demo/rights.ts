import type { FastifyReply, FastifyRequest } from "fastify";
import type { Protection } from "../app/base/tenant/tenant-properties";
import type { User } from "../app/common/users/user";

declare module "fastify" {
  interface FastifyContextConfig {
    isForVisitors?: true;
  }
}

/** For the few calls that visitors may make where all others are for signed-in people. */
export const forVisitors = { config: { isForVisitors: true } } as const;

/** For calls that only signed-in people may make: `app.get(path, { preHandler: signedIn }, …)`. */
export async function signedIn(request: FastifyRequest, reply: FastifyReply): Promise<void> {
  if (request.user || request.routeOptions.config.isForVisitors) return;
  await reply.code(401).send({ message: "Sign in first" });
}

/** For those that only administrators may make. */
export async function adminsOnly({ user }: FastifyRequest, reply: FastifyReply): Promise<void> {
  if (!user?.admin) await reply.code(403).send({ message: "For administrators" });
}

/** Whether a company lets somebody do what it protects in this way. */
export function isAllowed({ admin, superior }: User, protection: Protection = []): boolean {
  return protection.length === 0 || admin || (superior && protection.includes("SUPERIOR"));
}
