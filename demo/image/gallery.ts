import type { FastifyInstance } from "fastify";
import sharp from "sharp";
import type { GalleryImageMetadata } from "../../app/common/groups/gallery-data.service";
import { groupsOf } from "../group/groups";
import { ofWorld } from "../of-world";
import type { World } from "../world";
import { type Picture, readPicture } from "./pictures/picture";

interface GalleryPicture {
  groupId: string;
  metadata: GalleryImageMetadata;
  picture: Picture;
}

const WIDTHS: Record<string, number> = { small: 128, medium: 410, preview: 1536 };

/** The pictures that people have sent in groups and chats, oldest first. */
export const galleryOf = ofWorld(() => [] as GalleryPicture[]);

export function gallery(app: FastifyInstance, world: World): void {
  const pictures = galleryOf(world);

  app.post<{ Params: { groupId: string } }>(
    "/group/:groupId/gallery/user/:userId/multipart",
    async (request, reply) => {
      const { groupId } = request.params;
      const isMember = groupsOf(world)
        .of(request.user!)
        .some(({ id }) => id === groupId);
      if (!isMember) return reply.code(403).send();
      const picture = await readPicture(request);
      if (!picture) return reply.code(400).send({ message: "Not a picture" });
      const { width, height } = await sharp(picture.data).metadata();
      const time = new Date().toISOString();
      const metadata = {
        galleryId: `p${pictures.length + 1}`,
        width,
        height,
        userId: request.user!.id,
        uploadAt: time,
        takenAt: time,
      };
      pictures.push({ groupId, metadata, picture });
      return { imageMetadata: [metadata] };
    },
  );

  app.get<{ Params: { groupId: string }; Querystring: { galleryId?: string } }>(
    "/group/:groupId/gallery/metadata",
    async ({ params, query }) => {
      const ofGroup = pictures.filter(({ groupId }) => groupId === params.groupId);
      const last = ofGroup.findIndex(({ metadata }) => metadata.galleryId === query.galleryId);
      return { imageMetadata: ofGroup.slice(last + 1).map(({ metadata }) => metadata) };
    },
  );

  app.get<{ Params: { groupId: string; galleryId: string; size: string } }>(
    "/group/:groupId/gallery/:galleryId/:size",
    async ({ params }, reply) => {
      const { groupId, galleryId, size } = params;
      const found = pictures.find(
        (one) => one.groupId === groupId && one.metadata.galleryId === galleryId,
      );
      if (!found || !WIDTHS[size]) return reply.code(404).send();
      const options = { width: WIDTHS[size], withoutEnlargement: true };
      const small = await sharp(found.picture.data).autoOrient().resize(options).jpeg().toBuffer();
      return reply.type("image/jpeg").send(small);
    },
  );
}
