/*
 * Stores and serves one picture for each event, kept in world.pictures under the event's id.
 * Uploads are kept as they came and turned into a JPEG on each request, so the SVG set at the
 * start takes the same path as a photo.
 */
import type { FastifyInstance } from "fastify";
import { readFileSync } from "node:fs";
import { join } from "node:path";
import sharp from "sharp";
import { eventsOf } from "../event/events";
import type { World } from "../world";
import { readPicture } from "./pictures/picture";

interface OfEvent {
  Params: { groupId: string; eventId: string };
}

const PARTY = join(import.meta.dirname, "../content/pictures/net-loft.svg");
const WIDTH = 1024;

export function eventPictures(app: FastifyInstance, world: World): void {
  const events = eventsOf(world);
  const addressOf = (eventId: string) => `event/${eventId}`;
  world.pictures.set(addressOf("e2"), { data: readFileSync(PARTY), type: "image/svg+xml" });

  app.get<OfEvent>("/group/:groupId/event/:eventId/preview", async ({ user, params }, reply) => {
    const picture = world.pictures.get(addressOf(params.eventId));
    // Both the picture and the person's access to the event are needed, and the answer doesn't
    // tell which of them is lacking.
    if (!picture || !events.find(user!, params.eventId)) return reply.code(404).send();
    const image = sharp(picture.data, { density: 144 }).autoOrient().resize({ width: WIDTH });
    return reply.type("image/jpeg").send(await image.jpeg().toBuffer());
  });

  app.post<OfEvent>("/group/:groupId/event/:eventId", async (request, reply) => {
    const { user, params } = request;
    // The body is read before the event is looked up, so a wrong file gets 400 even where the
    // event is unknown.
    const picture = await readPicture(request);
    if (!picture) return reply.code(400).send({ message: "Not a picture" });
    if (!events.find(user!, params.eventId)) return reply.code(404).send();
    world.pictures.set(addressOf(params.eventId), picture);
    // The picture lies outside the event's record, so there is no field to hand over, but the
    // event still goes through change.
    events.change(user!, params.eventId, {});
    return {};
  });
}
