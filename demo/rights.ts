import type { FastifyReply, FastifyRequest } from "fastify";

/** For calls that only signed-in people may make: `app.get(path, { preHandler: signedIn }, …)`. */
export async function signedIn(request: FastifyRequest, reply: FastifyReply): Promise<void> {
  if (!request.userId) await reply.code(401).send({ message: "Sign in first" });
}
