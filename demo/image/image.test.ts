/*
 * Tests the image service through whole requests, injected into a server without a network. They
 * cover who may load a person's picture, what an upload accepts and changes, and the public icon
 * of a company. Each test builds its own World and server, so uploads in one don't show in
 * another.
 */
import type { FastifyInstance } from "fastify";
import sharp from "sharp";
import { beforeEach, expect, test } from "vitest";
import { createDemoBackEnd } from "../server";
import { makeToken } from "../token";
import { World } from "../world";

const ROOT = "/service/image/v1";

let world: World;
let backEnd: FastifyInstance;

beforeEach(() => {
  world = new World();
  backEnd = createDemoBackEnd(world);
});

/**
 * The token is made from the current world, so this has to be called inside a test, after
 * beforeEach. That is why the table below holds functions instead of ready headers.
 */
const as = (userId: string) => ({ "x-auth-token": makeToken(world.user(userId)!, world) });

const red = { width: 8, height: 8, channels: 3, background: "#ff0000" } as const;
const redPicture = await sharp({ create: red }).png().toBuffer();

/**
 * Writes the multipart body by hand. The last entry of head, together with the join, makes the
 * blank line that has to stand between the headers of a part and its content. The boundary in the
 * header must match the "--edge" lines.
 */
function upload(url: string, userId: string, picture = redPicture) {
  const head = [
    "--edge",
    'content-disposition: form-data; name="file"; filename="picture"',
    "content-type: image/png",
    "\r\n",
  ].join("\r\n");
  const payload = Buffer.concat([Buffer.from(head), picture, Buffer.from("\r\n--edge--\r\n")]);
  const headers = { ...as(userId), "content-type": "multipart/form-data; boundary=edge" };
  return backEnd.inject({ method: "POST", url, headers, payload });
}

test.each([
  { who: "a stranger", headers: () => ({}), user: "u3", status: 401 },
  { who: "a colleague", headers: () => as("u4"), user: "u3", status: 200 },
  { who: "somebody of another company", headers: () => as("l1"), user: "u3", status: 404 },
  { who: "a colleague", headers: () => as("u4"), user: "u59", status: 404 },
])("$who asks for the picture of $user: $status", async ({ headers, user, status }) => {
  const url = `${ROOT}/user/${user}/avatar`;
  expect((await backEnd.inject({ url, headers: headers() })).statusCode).toBe(status);
});

test("a new picture is there for everybody, and the record has changed with it", async () => {
  const before = world.user("u3")!.lastModified;
  expect((await upload(`${ROOT}/user/u3`, "u4")).statusCode).toBe(403);
  const script = Buffer.from(`<svg xmlns="http://www.w3.org/2000/svg"><script/></svg>`);
  // An SVG with a script in it has to be refused, even though the request calls it image/png.
  expect((await upload(`${ROOT}/user/u3`, "u3", script)).statusCode).toBe(400);
  expect((await upload(`${ROOT}/user/u3`, "u3")).statusCode).toBe(200);

  const answer = await backEnd.inject({ url: `${ROOT}/user/u3/avatar`, headers: as("u4") });
  const { dominant } = await sharp(answer.rawPayload).stats();
  // The picture went through scaling and JPEG, so the exact red can't be expected, only far more
  // red than green.
  expect(dominant.r).toBeGreaterThan(dominant.g + 200);
  expect(world.user("u3")!.lastModified).not.toBe(before);
});

test("the icon of a company is public, and goes when the administrator removes it", async () => {
  await upload(`${ROOT}/app/icon`, "u1");
  const { properties } = world.company("corvane")!;
  // Only the path is used, as inject needs no host, and no token goes with it: this is how a
  // visitor asks.
  const answer = await backEnd.inject(new URL(properties.iconURL!).pathname);
  // The icon is sent without any scaling, so the bytes must be the very same.
  expect(answer.rawPayload.equals(redPicture)).toBe(true);

  await backEnd.inject({ method: "DELETE", url: `${ROOT}/app/icon`, headers: as("u1") });
  expect(properties.iconURL).toBeUndefined();
});
