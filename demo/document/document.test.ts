/*
 * Checks that group files are kept from outsiders, can be fetched in part, are noted as read, and
 * come back from an upload with their name and details. Requests are injected into a back end over
 * a World made anew before each test, with a token for the person who asks.
 */
import { beforeEach, expect, test } from "vitest";
import { createDemoBackEnd } from "../server";
import { makeToken } from "../token";
import { World } from "../world";

const ROOT = "/service/document/v1";

let world: World;
let backEnd: ReturnType<typeof createDemoBackEnd>;

beforeEach(() => {
  world = new World();
  backEnd = createDemoBackEnd(world);
});

const as = (name: string) => {
  return { "x-auth-token": makeToken(world.named(name), world) };
};

async function filesOf(name: string, groupId = "g1") {
  const answer = await backEnd.inject({
    url: `${ROOT}/group/${groupId}/gallery/metadata`,
    headers: as(name),
  });
  return answer.json().documentMetadata;
}

test("files are for the members of their group, and opening one is noted", async () => {
  const [file] = await filesOf("anna");
  const url = `${ROOT}/group/g1/gallery/${file.galleryId}/stream`;
  // Wei gets the answer for a file that isn't there, not a refusal.
  expect((await backEnd.inject({ url, headers: as("wei") })).statusCode).toBe(404);
  expect((await backEnd.inject({ url, headers: as("anna") })).statusCode).toBe(200);
  // Both ends of a range count, so 0-3 is four bytes.
  const part = await backEnd.inject({ url, headers: { ...as("anna"), range: "bytes=0-3" } });
  expect([part.statusCode, part.rawPayload.length]).toEqual([206, 4]);
  const [opened] = await filesOf("anna");
  expect(opened.currentUserRead).toBe(true);
});

test("an uploaded file has its name back, and what is said of it", async () => {
  // Written out by hand so that the file name travels percent-encoded. The last empty string gives
  // the line break after the closing boundary.
  const payload = [
    "--edge",
    'content-disposition: form-data; name="file"; filename="Salt%20%26%20sand.txt"',
    "content-type: text/plain",
    "",
    "ten bags",
    "--edge",
    'content-disposition: form-data; name="meta"',
    "",
    '{"comment":"For gate 1","important":true}',
    "--edge--",
    "",
  ].join("\r\n");
  const headers = { ...as("anna"), "content-type": "multipart/form-data; boundary=edge" };
  const url = `${ROOT}/group/g1/message/gallery/user/u3/multipart`;
  await backEnd.inject({ method: "POST", url, headers, payload });
  // The new file is expected at the end of the list.
  expect((await filesOf("anna")).at(-1)).toMatchObject({
    filename: "Salt & sand.txt",
    comment: "For gate 1",
    important: true,
    active: true,
    groupId: "g1",
  });
});
