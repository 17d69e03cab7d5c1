/*
 * Answers the HTTP requests about messages: reading in pages, writing, editing, deleting,
 * reacting, translating, forwarding and uploading files. Two hooks run first, the sign-in and then
 * the check of the group in the path. Routes for a single message go through withMessage, which
 * looks it up and hands it to the work. The store replaces a changed message by a new object, so
 * the one handed over still shows the state before the change; editing and deleting rely on that
 * to find the files to remove.
 */
import type { FastifyReply, FastifyRequest } from "fastify";
import { fileIdsOf, type Message } from "../../app/common/messages/message";
import { badgesOf } from "../badge/badges";
import { documentsOf } from "../document/documents";
import { readUpload } from "../document/read-upload";
import { groupsOf } from "../group/groups";
import { galleriesOf } from "../image/galleries";
import { signedIn } from "../rights";
import type { Service } from "../server";
import type { DemoUser } from "../user/users";
import { messagesOf } from "./messages";

interface OfMessage {
  Params: { groupId: string; messageId: string };
}

interface Wish {
  fromMessageId?: string;
  fetchSize: string;
}

export const message: Service = (app, world) => {
  const messages = messagesOf(world);
  app.addHook("preHandler", signedIn);
  // Must come after signedIn, since it reads request.user. Routes without a groupId in the path,
  // such as /group/latest, pass.
  app.addHook<{ Params: { groupId?: string } }>("preHandler", async (request, reply) => {
    const { groupId } = request.params;
    if (groupId && !groupsOf(world).find(request.user!, groupId)) return reply.code(404).send();
  });

  // Each page gets the whole list, oldest first, the index of the message asked from, or -1 if it
  // is not there, and the count. With m1 to m10, from m4 (place 3) and count 2: new gives m9 and
  // m10, old m2 and m3, next m5 and m6, surround m2 to m5, m4 included.
  const pages: Record<string, (all: Message[], place: number, count: number) => Message[]> = {
    new: (all, place, count) =>
      place < 0 ? all.slice(-count) : all.slice(place + 1).slice(-count),
    // Without Math.max, a place near the start would give a negative index, which slice counts
    // from the end of the list.
    old: (all, place, count) => all.slice(Math.max(0, place - count), Math.max(0, place)),
    next: (all, place, count) => all.slice(place + 1, place + 1 + count),
    surround: (all, place, count) => all.slice(Math.max(0, place - count), place + count),
  };
  for (const [name, page] of Object.entries(pages)) {
    app.get<{ Params: { groupId: string }; Querystring: Wish }>(
      `/group/:groupId/${name}`,
      async ({ params, query }) => {
        const all = messages.of(params.groupId);
        const place = all.findIndex(({ id }) => id === query.fromMessageId);
        return { messages: page(all, place, Number(query.fetchSize)) };
      },
    );
  }

  app.get("/group/latest", async ({ user }) => {
    const latest = groupsOf(world)
      .of(user!)
      .map(({ id }) => [id, messages.of(id).at(-1)] as const);
    // A group without messages has no last one and is left out.
    return { latest: Object.fromEntries(latest.filter(([, last]) => last)) };
  });

  app.post<{ Params: { groupId: string }; Body: Message }>(
    "/group/:groupId",
    async ({ params, body, user }) => messages.write(params.groupId, user!, body),
  );

  const withMessage =
    (work: (found: Message, request: FastifyRequest<OfMessage>) => unknown) =>
    async (request: FastifyRequest<OfMessage>, reply: FastifyReply) => {
      const { groupId, messageId } = request.params;
      const found = messages.find(groupId, messageId);
      // Work that returns nothing is answered with an empty object.
      return found ? ((await work(found, request)) ?? {}) : reply.code(404).send();
    };

  app.put<OfMessage>(
    "/group/:groupId/message/:messageId",
    withMessage((found, { params, body, user }) => {
      const changes = { ...(body as Partial<Message>), lastEditedDate: Date.now() };
      const changed = messages.change(params.groupId, found.id, changes)!;
      // If the body leaves this field out, changed keeps the former pictures and none is removed.
      // If it goes from p1 and p2 to p2 alone, p1 is removed.
      const { imageEmbeddedGalleryIds: left = [] } = changed;
      const pictureIds = found.imageEmbeddedGalleryIds ?? [];
      galleriesOf(world).remove(pictureIds.filter((id) => !left.includes(id)));
      messages.tellOf(found, params.groupId, user!.id, { type: "MESSAGE_EDITED", ...changes });
    }),
  );

  app.delete<OfMessage>(
    "/group/:groupId/user/:userId/message/:messageId",
    withMessage((found, { params, user }) => {
      const content = { type: "MESSAGE_DELETED" };
      // The message stays in the list under its id, so it can still serve as a starting point for
      // pages.
      const gone = { systemMessage: true, content: JSON.stringify(content), quote: undefined };
      messages.change(params.groupId, found.id, gone);
      // A quote carries its own copy of the content, so each answer has to be changed as well. Its
      // type becomes TEXT because the content is no longer the id of a file.
      for (const { id, quote } of messages.of(params.groupId)) {
        if (quote?.id !== found.id) continue;
        const changed = { ...quote, content: gone.content, messageType: "TEXT" } as const;
        messages.change(params.groupId, id, { quote: changed });
      }
      // Read from found, which still has the content and ids from before the change.
      const fileIds = fileIdsOf(found);
      galleriesOf(world).remove(fileIds);
      documentsOf(world).remove(fileIds);
      for (const id of fileIds) badgesOf(world).forget(id);
      messages.tellOf(found, params.groupId, user!.id, content);
    }),
  );

  app.put<OfMessage>(
    "/group/:groupId/message/:messageId/reaction",
    withMessage((found, { params, body, user }) => {
      const { reactionType } = body as { reactionType: string };
      return messages.react(params.groupId, found.id, user!, reactionType);
    }),
  );

  // The userId in the path is not read: it is the signed-in person whose reaction is taken back.
  app.delete<OfMessage>(
    "/group/:groupId/message/:messageId/reaction/user/:userId",
    withMessage((found, { params, user }) => messages.react(params.groupId, found.id, user!)),
  );

  app.put<OfMessage>(
    "/group/:groupId/message/:messageId/translation",
    withMessage((found, { body }) => {
      // Only the reply carries the language mark, as in “<p>[de]</p><p>Done.</p>”; the stored
      // message stays as it is.
      const { isoCode639_1 } = body as { isoCode639_1: string };
      return { ...found, content: `<p>[${isoCode639_1}]</p>${found.content}` };
    }),
  );

  /** Its pictures and files come along: each group has its own. */
  function copyInto(groupId: string, found: Message, user: DemoUser): Partial<Message> {
    const { messageType, imageEmbeddedGalleryIds = [], documentEmbeddedGalleryIds = [] } = found;
    const copyPicture = (id: string) => galleriesOf(world).copy(id, groupId);
    const copyFile = (id: string) => documentsOf(world).copy(id, `group/${groupId}`, user);
    // The content of a message that is not TEXT is the id of a file: a picture for IMAGE, a
    // document for the others.
    const copyContent = messageType === "IMAGE" ? copyPicture : copyFile;
    // The cmId must not come along: if the target is the same group, write would take the copy for
    // the known message and return the original.
    return {
      messageType,
      content: messageType === "TEXT" ? found.content : copyContent(found.content),
      imageEmbeddedGalleryIds: imageEmbeddedGalleryIds.map(copyPicture),
      documentEmbeddedGalleryIds: documentEmbeddedGalleryIds.map(copyFile),
    };
  }

  app.post<OfMessage>(
    "/group/:groupId/message/:messageId/copy",
    withMessage((found, { body, user }) => {
      const wish = body as { targetGroupIds: string[]; forwardContent: string };
      const forward = {
        originatorUserId: found.userId,
        originatorCreateAt: found.creationDate,
        content: wish.forwardContent,
      };
      for (const target of wish.targetGroupIds) {
        messages.write(target, user!, { ...copyInto(target, found, user!), forward });
      }
    }),
  );

  app.post<{ Params: { groupId: string; cmId: string } }>(
    "/group/:groupId/user/:userId/cm/:cmId/document",
    async (request, reply) => {
      const { groupId, cmId } = request.params;
      const upload = await readUpload(request);
      if (!upload) return reply.code(400).send();
      // Stored before the message is written, since the message needs the galleryId as its
      // content.
      const stored = documentsOf(world).add(request.user!, `group/${groupId}`, "", upload);
      const isVoice = (upload.details as { voice?: boolean }).voice;
      messages.write(groupId, request.user!, {
        cmId,
        messageType: isVoice ? "VOICE" : "DOCUMENT",
        content: stored.record.galleryId,
      });
      return { documentMetadata: stored.record };
    },
  );
};
