/*
 * Lets administrators store pictures for the choices of profile fields and lets people of the same
 * company load them. The upload answers with the new address in a header, and the picture is later
 * sent just as it was stored, with its own type.
 */
import type { FastifyInstance } from "fastify";
import { randomUUID } from "node:crypto";
import { adminsOnly } from "../rights";
import type { World } from "../world";
import { readPicture } from "./pictures/picture";

const PATH = "/app/field/attribute/image";

/** Pictures of what profile fields offer to choose. Each gets an address of its own. */
export function fieldPictures(app: FastifyInstance, world: World): void {
  app.post(PATH, { preHandler: adminsOnly }, async (request, reply) => {
    const { tenantKey } = request.user!;
    const picture = await readPicture(request);
    if (!picture) return reply.code(400).send({ message: "Not a picture" });
    const id = randomUUID();
    // The company's key is part of the address. Reading builds it from the reader's own company,
    // so an id from another company finds nothing.
    world.pictures.set(`${tenantKey}${PATH}/${id}`, picture);
    const address = `${request.protocol}://${request.host}/service/image/v1${PATH}/${id}`;
    // Scripts from another origin can read Location only if the answer exposes it.
    return reply
      .headers({ location: address, "access-control-expose-headers": "Location" })
      .code(201)
      .send({});
  });

  app.get<{ Params: { id: string } }>(`${PATH}/:id`, (request, reply) => {
    const picture = world.pictures.get(`${request.user!.tenantKey}${PATH}/${request.params.id}`);
    return picture ? reply.type(picture.type).send(picture.data) : reply.code(404).send();
  });
}
