/*
 * Checks that others see a file only while a message or a published event holds it. The first part
 * follows a document and a picture through the sending, editing and deleting of a message, the
 * second a document through the life of an event. Direct calls and HTTP requests work on the same
 * world, so what one changes the other sees.
 */
import { beforeEach, expect, test } from "vitest";
import { documentsOf } from "../document/documents";
import { userDocuments } from "../document/user-documents";
import { eventsOf } from "../event/events";
import { galleriesOf } from "../image/galleries";
import { createDemoBackEnd } from "../server";
import { makeToken } from "../token";
import type { DemoUser } from "../user/users";
import { World } from "../world";
import { messagesOf } from "./messages";

const GROUP = "g1";

let world: World;
let anna: DemoUser;
let kwame: DemoUser;

// The stores keep their state per world, so a new world starts without the files and messages of
// an earlier test.
beforeEach(() => {
  world = new World();
  anna = world.named("anna");
  kwame = world.named("kwame");
});

function upload(): { documentId: string; pictureId: string } {
  // The bytes are plain text and serve for the picture too, whose size is therefore given by hand.
  const file = { filename: "Plan.txt", data: Buffer.from("Gate 4"), details: {} };
  const { record } = documentsOf(world).add(anna, `group/${GROUP}`, "", file);
  const picture = { groupId: GROUP, userId: anna.id, data: file.data, width: 1, height: 1 };
  return {
    documentId: record.galleryId,
    pictureId: galleriesOf(world).add(picture).galleryId,
  };
}

/** What a person finds among documents and pictures, in lists and by their addresses. */
function found(user: DemoUser, ids: ReturnType<typeof upload>): boolean[] {
  const { documentId, pictureId } = ids;
  return [
    userDocuments(world, user).some(({ galleryId }) => galleryId === documentId),
    Boolean(documentsOf(world).find(documentId, user)),
    galleriesOf(world)
      .of(GROUP)
      .some(({ galleryId }) => galleryId === pictureId),
    Boolean(galleriesOf(world).find(GROUP, pictureId, user.id)),
  ];
}

const ALL = [true, true, true, true];
const NOTHING = [false, false, false, false];

test("others find a file as soon as something holds it, and no longer", async () => {
  const backEnd = createDemoBackEnd(world);
  const send = (method: "PUT" | "DELETE", path: string, payload?: object) =>
    backEnd.inject({
      method,
      url: `/service/message/v1/group/${GROUP}/${path}`,
      headers: { "x-auth-token": makeToken(anna, world) },
      payload,
    });
  const files = upload();
  // Nothing holds the files yet. The uploader finds them already, except in the group's list of
  // pictures; the colleague finds none.
  expect([found(anna, files), found(kwame, files)]).toEqual([[true, true, false, true], NOTHING]);
  const attachments = {
    documentEmbeddedGalleryIds: [files.documentId],
    imageEmbeddedGalleryIds: [files.pictureId],
  };
  // Writing the message is what makes it hold both files.
  const { id } = messagesOf(world).write(GROUP, anna, { content: "<p>Look</p>", ...attachments });
  expect(found(kwame, files)).toEqual(ALL);
  // The edit names the document again but no picture, so only the third and fourth view, those of
  // the picture, turn false.
  await send("PUT", `message/${id}`, { ...attachments, imageEmbeddedGalleryIds: [] });
  expect(found(kwame, files)).toEqual([true, true, false, false]);
  await send("DELETE", `user/${anna.id}/message/${id}`);
  expect(found(kwame, files)).toEqual(NOTHING);
  // A removed document still comes with the changes since 0, marked as trash, from which a client
  // with an older list can learn that it is gone.
  const { documentMetadata } = documentsOf(world).since(0, kwame);
  expect(documentMetadata.find(({ galleryId }) => galleryId === files.documentId)).toMatchObject({
    markedAsTrash: true,
  });

  // A new upload, as the document above has been removed.
  const { documentId } = upload();
  const party = eventsOf(world).create(anna, GROUP, {
    name: "Party",
    documentGalleryIds: [documentId],
  });
  const isFound = () => Boolean(documentsOf(world).find(documentId, kwame));
  // An event that is not published yet does not open its documents to others.
  expect(isFound()).toBe(false);
  eventsOf(world).change(anna, party.id, { published: true });
  expect(isFound()).toBe(true);
  eventsOf(world).change(anna, party.id, { markedAsTrash: true });
  expect(isFound()).toBe(false);
});
