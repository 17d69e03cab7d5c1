/*
 * Serves the files of groups, posts, forms and other owners, and takes uploads for them. Some
 * addresses have routes of their own, and a wildcard each for GET and POST reads the owner or the
 * file's id out of the others. Signed-in users reach a file through documents.find, which is given
 * the user. The public routes have no user and check instead that the file stands in a public post
 * or belongs to a form open to visitors. Edits to a record are followed by documents.changed.
 */
import type { FastifyReply, FastifyRequest } from "fastify";
import { readFileSync } from "node:fs";
import { join } from "node:path";
import sharp from "sharp";
import type { DocumentMetadata } from "../../app/common/documents/document";
import type { DocumentDetails } from "../../app/common/documents/document-data.service";
import { articlesOf } from "../content/articles";
import { formsOf } from "../flow/forms";
import { groupsOf } from "../group/groups";
import { forVisitors, signedIn } from "../rights";
import type { Service } from "../server";
import { documentsOf, type StoredDocument } from "./documents";
import { readUpload } from "./read-upload";

interface OfDocument {
  Params: { groupId: string; galleryId: string };
}

/** What stands for every video, and for photos that browsers can't draw: the demo can't look into them. */
const STILLS = {
  video: readFileSync(join(import.meta.dirname, "files/how-to-strap-a-mast.jpg")),
  photo: readFileSync(join(import.meta.dirname, "files/harbour.jpg")),
};

export const document: Service = (app, world) => {
  const documents = documentsOf(world);
  app.addHook("preHandler", signedIn);

  /** Answers the file that the address names, with what `work` makes of it. */
  const withDocument =
    (work: (found: StoredDocument, request: FastifyRequest<OfDocument>) => unknown) =>
    async (request: FastifyRequest<OfDocument>, reply: FastifyReply) => {
      const found = documents.find(request.params.galleryId, request.user!);
      if (!found) return reply.code(404).send({ message: "Deleted" });
      // Awaited before the answer is built, so the caller gets the record as the work has left it.
      await work(found, request);
      return { documentMetadata: documents.recordFor(found, request.user!) };
    };

  app.get<{ Querystring: { lastUpdate?: string } }>("/user/:userId", async ({ query, user }) =>
    documents.since(Number(query.lastUpdate ?? 0), user!),
  );

  app.get<OfDocument>("/group/:groupId/gallery/metadata", async ({ params, user }) => {
    // The place has to be spelled as placeOf spells it, since uploads are stored under that.
    const found = documents.ofPlace(`group/${params.groupId}`, user!);
    const present = found.filter(({ record }) => !record.markedAsTrash);
    return { documentMetadata: present.map((one) => documents.recordFor(one, user!)) };
  });

  app.put<OfDocument & { Body: { name: string; meta: DocumentDetails } }>(
    "/group/:groupId/gallery/:galleryId",
    withDocument((found, { body }) => {
      const { name, meta } = body as { name: string; meta: DocumentDetails };
      // Overwrites the fields that were sent; the others keep their values.
      Object.assign(found.record, { filename: name, ...meta });
      documents.changed(found);
    }),
  );

  app.put<OfDocument>(
    "/group/:groupId/gallery/:galleryId/user/:userId",
    async ({ params, user }, reply) => {
      // withDocument isn't enough here, because a file that is found may still be refused with
      // 403.
      const found = documents.find(params.galleryId, user!);
      if (!found) return reply.code(404).send({ message: "Deleted" });
      // Its uploader may, and the owners of the group.
      const group = groupsOf(world).find(user!, params.groupId);
      const isMine = found.record.userId === user!.id;
      if (!isMine && !(group && groupsOf(world).mayChange(user!, group))) {
        return reply.code(403).send({ message: "Somebody else's" });
      }
      documents.remove([params.galleryId]);
      // The record is still held by found after the removal, so the answer can show it.
      return { documentMetadata: documents.recordFor(found, user!) };
    },
  );

  app.put<OfDocument>(
    "/group/:groupId/gallery/:galleryId/read",
    withDocument((found, { body, user }) => {
      const { userId, read } = body as { userId: string; read: boolean };
      // The person's old entry goes out first, so marking a file as read twice leaves one entry,
      // and read: false leaves none.
      const others = found.record.reads!.filter((one) => one.userId !== userId);
      // The mark belongs to userId, while byUserId tells who has set it.
      found.record.reads = read ? [...others, { userId, byUserId: user!.id }] : others;
      documents.changed(found);
    }),
  );

  app.put<OfDocument>(
    "/group/:groupId/gallery/:galleryId/active",
    withDocument((found, { body }) => {
      found.record.active = (body as { enabled: boolean }).enabled;
      documents.changed(found);
    }),
  );

  app.put<{ Body: { galleryIds: string[] } }>(
    "/channel/:channelId/article/gallery/priority/metadata",
    async ({ body, user }) => {
      // Files that can't be found for the user drop out without an error, since flatMap turns an
      // empty list into nothing.
      const found = body.galleryIds.flatMap((id) => documents.find(id, user!) ?? []);
      return byKind(found.map((one) => documents.recordFor(one, user!)));
    },
  );

  // What stands in a public post is there for everybody.
  const findPublic = (galleryId: string) =>
    articlesOf(world).isPublicFile(galleryId) ? documents.get(galleryId) : undefined;
  // There is no user here, so the bare record is sent and not what recordFor makes of it for
  // somebody.
  app.put<{ Body: { galleryIds: string[] } }>(
    "/channel/:channelId/article/gallery/priority/metadata/public",
    forVisitors,
    async ({ body }) => byKind(body.galleryIds.flatMap((id) => findPublic(id)?.record ?? [])),
  );
  // Three addresses share one handler: the bare one and /stream send the file, /poster a still
  // picture.
  for (const view of ["", "/stream", "/poster"]) {
    app.get<OfDocument & { Querystring: { size?: string } }>(
      `/channel/:channelId/article/gallery/:galleryId${view}/public`,
      forVisitors,
      async ({ params, query, headers }, reply) => {
        const found = findPublic(params.galleryId);
        if (!found) return reply.code(404).send({ message: "Deleted" });
        if (view === "/poster") return reply.type("image/jpeg").send(STILLS.video);
        // Just the presence of size counts, not its value: toSmallPicture has one width of its
        // own.
        if (query.size) return reply.type("image/jpeg").send(await toSmallPicture(found));
        return sendPart(reply.type(found.record.mimeType), found.data, headers.range);
      },
    );
  }

  // Visitors see the pictures of public forms, and send files with them.
  const isPublicTemplate = (tenantKey: string, id: string) =>
    formsOf(world)
      .templates.openToVisitors(tenantKey)
      .some((template) => template.id === id);
  // Files can hang on a template, on a form below it or on an item of that form, and the same
  // routes are made for each of the three.
  for (const form of ["", "/form/:formId", "/form/:formId/item/:itemId"]) {
    const place = `/template/:templateId${form}`;
    for (const view of ["", "/stream"]) {
      app.get<{ Params: { templateId: string; galleryId: string } }>(
        `${place}/gallery/:galleryId${view}/public`,
        forVisitors,
        async ({ params: { templateId, galleryId }, tenantKey, url }, reply) => {
          const found = documents.get(galleryId);
          // The lookup by get takes no user, so the address has to fit: a file of one template
          // isn't served under another. An unknown id gives undefined here, which equals no place.
          const isMeant = found?.place === placeOf(addressIn(url));
          // Of the answers, they see their own.
          const isOpen = !found?.record.formId || found.record.userId === VISITOR;
          if (!isMeant || !isOpen || !isPublicTemplate(tenantKey, templateId)) {
            return reply.code(404).send({ message: "Deleted" });
          }
          return reply.type(found.record.mimeType).send(found.data);
        },
      );
    }
    app.post<{ Params: { templateId: string } }>(
      `${place}/multipart/public`,
      forVisitors,
      async (request, reply) => {
        const { params, tenantKey, url } = request;
        // Checked before the upload is read, so nothing is stored for a template that isn't open.
        if (!isPublicTemplate(tenantKey, params.templateId)) return reply.code(403).send();
        const upload = await readUpload(request);
        if (!upload) return reply.code(400).send({ message: "No file" });
        const visitor = { id: VISITOR, tenantKey };
        // Stored under the full place, such as template/t1/form/f1/item/i1, which the GET route
        // above compares with its own address.
        const { record } = documents.add(visitor, placeOf(addressIn(url)), "form", upload);
        return { documentMetadata: record };
      },
    );
  }

  // The addresses of files begin with those of their owners, which are of many kinds.
  app.get<{ Params: { "*": string }; Querystring: { size?: string } }>(
    "/*",
    async (request, reply) => {
      const { params, query, user, headers } = request;
      // From group/g1/gallery/d7/stream this takes d7 and stream, and from
      // flow/dispatch/document/d7 just d7 without a view. An address with no such part leaves both
      // undefined and ends in the 404 below.
      const [, galleryId, view] =
        /(?:gallery|dispatch\/document)\/([^/]+)(?:\/event)?(?:\/(\w+))?/.exec(params["*"]) ?? [];
      const found = galleryId && documents.find(galleryId, user!);
      if (!found) return reply.code(404).send({ message: "Deleted" });
      const { record } = found;
      if (view === "metadata") return { documentMetadata: documents.recordFor(found, user!) };
      if (view === "poster") return reply.type("image/jpeg").send(STILLS.video);
      // Just the bare address gets the still picture; /stream sends the HEIC file itself.
      if (!view && record.mimeType === "image/heic") {
        return reply.type("image/jpeg").send(STILLS.photo);
      }
      if (query.size) return reply.type("image/jpeg").send(await toSmallPicture(found));
      // Reached when the file itself is about to be sent, so metadata, posters and small pictures
      // don't count as reading. A player that asks for many pieces is noted once.
      if (!record.reads!.some(({ userId }) => userId === user!.id)) {
        record.reads!.push({ userId: user!.id });
        documents.changed(found);
      }
      return sendPart(reply.type(record.mimeType), found.data, headers.range);
    },
  );

  app.post<{ Params: { "*": string } }>("/*", async (request, reply) => {
    const address = request.params["*"];
    const upload = await readUpload(request);
    if (!upload) return reply.code(400).send({ message: "No file" });
    const stored = documents.add(request.user!, placeOf(address), typeOf(address), upload);
    return { documentMetadata: documents.recordFor(stored, request.user!) };
  });
};

/** The files of a post, as it shows them. */
function byKind(records: DocumentMetadata[]) {
  const ofKind = (test: (mimeType: string) => boolean) =>
    records
      .filter(({ mimeType }) => test(mimeType))
      .map((documentMetadata) => ({ documentMetadata }));
  const images = ofKind((type) => type.startsWith("image/"));
  const videos = ofKind((type) => type.startsWith("video/"));
  // The exact opposite of the two tests above, so a record lands in one of the three lists and in
  // no second one.
  const others = ofKind((type) => !/^(image|video)\//.test(type));
  const totals = { totalImages: images.length, totalVideos: videos.length };
  return { images, videos, documents: others, ...totals, totalDocs: others.length };
}

/** Stands for the id of somebody who has none. */
const VISITOR = "";

/**
 * Cuts off what stands before "template/", because placeOf looks for that at the very start. It
 * suits the template routes alone: without the word, indexOf gives -1 and just the last character
 * is left.
 */
const addressIn = (url: string) => url.slice(url.indexOf("template/"));

/** "group/g1/message/gallery/…" is of "group/g1". */
function placeOf(address: string): string {
  // Takes as much as it can: template/t1/form/f1/item/i1/gallery/d7 gives all up to i1, but
  // template/t1/gallery/d7 just template/t1.
  const ids = /^template\/[^/]+(\/form\/[^/]+(\/item\/[^/]+)?)?/.exec(address);
  return ids?.[0] ?? address.split("/").slice(0, 2).join("/");
}

function typeOf(address: string): DocumentMetadata["type"] {
  if (address.startsWith("channel")) return "article";
  if (address.startsWith("task")) return "task";
  if (address.startsWith("template")) return "form";
  // An address such as group/g1/event/e5 makes the type "event", though its place is still
  // group/g1.
  return /^group\/[^/]+\/event/.test(address) ? "event" : "";
}

/** Pictures that can't be made smaller, such as those of some phones, come as they are. */
async function toSmallPicture({ data }: StoredDocument): Promise<Buffer> {
  try {
    // Turns the picture upright first: sharp leaves the orientation tag out of its output by
    // default, and a phone's photo would otherwise lie on its side.
    return await sharp(data).autoOrient().resize(410).jpeg().toBuffer();
  } catch {
    return data;
  }
}

/** Players ask for a video piece by piece. */
function sendPart(reply: FastifyReply, data: Buffer, range = "") {
  // Sent with whole files too, so that a player learns it may ask for pieces.
  void reply.header("Accept-Ranges", "bytes");
  // Understands a single range with a start. Others, such as bytes=-500 or a list of ranges, leave
  // from undefined and get the whole file.
  const [, from, to] = /^bytes=(\d+)-(\d*)$/.exec(range) ?? [];
  if (!from) return reply.send(data);
  // An open end means the last byte, and an end beyond the file is cut: of 1000 bytes, 900-2000
  // gives 900 to 999.
  const last = Math.min(Number(to || data.length - 1), data.length - 1);
  // Content-Range includes the last byte while subarray leaves its end out, hence the + 1 below:
  // 0-3 sends four bytes.
  return reply
    .code(206)
    .header("Content-Range", `bytes ${from}-${last}/${data.length}`)
    .send(data.subarray(Number(from), last + 1));
}
