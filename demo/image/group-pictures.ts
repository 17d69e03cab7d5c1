/*
 * Gives some of the first groups a picture at the start, then serves and replaces the pictures of
 * groups. The pictures lie in world.pictures under the group's id, while the group's record only
 * holds the time of the last one in imageUpdatedAt. Both have to be set together.
 */
import type { FastifyInstance } from "fastify";
import { readFileSync } from "node:fs";
import { join } from "node:path";
import { groupsOf } from "../group/groups";
import type { World } from "../world";
import { readPicture, toSquarePhoto } from "./pictures/picture";

interface OfGroup {
  Params: { groupId: string };
}

/**
 * The keys must be the exact names of groups that exist when the server starts. Otherwise named
 * finds nothing and the start fails.
 */
const FIRST = {
  "Christmas party 2026": "party",
  "Early shift": "shift",
  "Shipping Hamburg": "shipping",
};
const WIDTHS = { avatar: 128, preview: 640 };

export function groupPictures(app: FastifyInstance, world: World): void {
  const groups = groupsOf(world);
  const addressOf = (groupId: string) => `group/${groupId}`;
  for (const [name, file] of Object.entries(FIRST)) {
    const group = groups.named(name, [])!;
    const data = readFileSync(join(import.meta.dirname, `groups/${file}.svg`));
    world.pictures.set(addressOf(group.id), { data, type: "image/svg+xml" });
    // This works because named gives the kept group itself. What find gives is a copy, and a time
    // set there would be lost, which is why the upload below goes through change.
    group.imageUpdatedAt = group.createdAt;
  }

  for (const [size, width] of Object.entries(WIDTHS)) {
    app.get<OfGroup>(`/group/:groupId/${size}`, async ({ user, params }, reply) => {
      const group = groups.find(user!, params.groupId);
      const picture = group && world.pictures.get(addressOf(group.id))?.data;
      if (!picture) return reply.code(404).send();
      return reply.type("image/jpeg").send(await toSquarePhoto(picture, width));
    });
  }

  app.post<OfGroup>("/group/:groupId", async (request, reply) => {
    const user = request.user!;
    const group = groups.find(user, request.params.groupId);
    if (!group) return reply.code(404).send();
    // Members can see the picture, but only owners, or administrators of a managed group, may
    // replace it. Those who can't find the group have already got 404.
    if (!groups.mayChange(user, group)) return reply.code(403).send();
    const picture = await readPicture(request);
    if (!picture) return reply.code(400).send({ message: "Not a picture" });
    world.pictures.set(addressOf(group.id), picture);
    // Besides the time of the picture, change also renews lastModified, which tells everybody to
    // load the record anew.
    groups.change(group.id, user, { imageUpdatedAt: new Date().toISOString() });
    return {};
  });
}
