import type { FastifyReply, FastifyRequest } from "fastify";

declare module "fastify" {
  interface FastifyContextConfig {
    isForVisitors?: true;
  }
}

/** For the few calls that visitors may make where all others are for signed-in people. */
export const forVisitors = { config: { isForVisitors: true } } as const;

/** For calls that only signed-in people may make: `app.get(path, { preHandler: signedIn }, …)`. */
export async function signedIn(request: FastifyRequest, reply: FastifyReply): Promise<void> {
  if (request.userId || request.routeOptions.config.isForVisitors) return;
  await reply.code(401).send({ message: "Sign in first" });
}
