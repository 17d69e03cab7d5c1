/*
 * Takes in pictures for groups and chats, lists them and serves them in three sizes. A hook lets
 * only those through who can find the group. An upload starts out as not held: it is missing from
 * the list, and only its uploader can load it until hold is called for it. The list follows the
 * order of holding, which is what makes asking for newer pictures work.
 */
import type { FastifyInstance } from "fastify";
import sharp from "sharp";
import { groupsOf } from "../group/groups";
import type { World } from "../world";
import { galleriesOf } from "./galleries";
import { readPicture } from "./pictures/picture";

const WIDTHS: Record<string, number> = { small: 128, medium: 410, preview: 1536 };

export function gallery(app: FastifyInstance, world: World): void {
  const galleries = galleriesOf(world);
  app.addHook<{ Params: { groupId: string } }>("preHandler", async ({ user, params }, reply) => {
    if (!groupsOf(world).find(user!, params.groupId)) return reply.code(404).send();
  });

  app.post<{ Params: { groupId: string } }>(
    "/group/:groupId/gallery/user/:userId/multipart",
    async (request, reply) => {
      const { groupId } = request.params;
      const picture = await readPicture(request);
      if (!picture) return reply.code(400).send({ message: "Not a picture" });
      const { width, height } = await sharp(picture.data).metadata();
      const { data } = picture;
      // The uploader is the signed-in person, whatever userId the path names, because find later
      // compares with this id.
      const metadata = galleries.add({ groupId, userId: request.user!.id, data, width, height });
      return { imageMetadata: [metadata] };
    },
  );

  app.get<{ Params: { groupId: string }; Querystring: { galleryId?: string } }>(
    "/group/:groupId/gallery/metadata",
    async ({ params, query }) => {
      const pictures = galleries.of(params.groupId);
      // With p1, p2 and p3 in the list, asking with p2 gives p3. Without an id, or with one that
      // isn't in the list, findIndex gives -1 and the slice starts at 0, so all are sent.
      const last = pictures.findIndex(({ galleryId }) => galleryId === query.galleryId);
      return { imageMetadata: pictures.slice(last + 1) };
    },
  );

  app.get<{ Params: { groupId: string; galleryId: string; size: string } }>(
    "/group/:groupId/gallery/:galleryId/:size",
    async ({ params, user }, reply) => {
      const { groupId, galleryId, size } = params;
      const found = galleries.find(groupId, galleryId, user!.id);
      // A size that isn't a key of WIDTHS counts as not found.
      if (!found || !WIDTHS[size]) return reply.code(404).send();
      // Small pictures keep their size: one of 300 pixels stays at 300 when medium is asked for.
      const options = { width: WIDTHS[size], withoutEnlargement: true };
      const small = await sharp(found).autoOrient().resize(options).jpeg().toBuffer();
      return reply.type("image/jpeg").send(small);
    },
  );
}
