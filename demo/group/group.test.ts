/*
 * Puts requests to the whole back end within the process, without opening a port, and checks what
 * different people get to see and do with groups. All tests share one `World` and run in order, so
 * chats, blocks and messages made by one are still there for the next. `ask` signs in as any user
 * and gives back status, body and the rights found in the renewed token.
 */
import { expect, test } from "vitest";
import type { Group } from "../../app/common/groups/group";
import { messagesOf } from "../message/messages";
import { createDemoBackEnd } from "../server";
import { makeToken } from "../token";
import { World } from "../world";

const world = new World();
const backEnd = createDemoBackEnd(world);

/** Asks the group service. The rights are those of the token that comes with the answer. */
async function ask<T = Group>(
  userId: string,
  path = "",
  payload?: object,
  method: "GET" | "POST" | "PUT" | "DELETE" = payload ? "POST" : "GET",
) {
  const answer = await backEnd.inject({
    method,
    url: `/service/group/v1${path}`,
    headers: { "x-auth-token": makeToken(world.user(userId)!, world) },
    payload,
  });
  // The claims are the middle one of the token's parts, in base64url. Their `user` is JSON within
  // JSON, hence the second and third `parse`.
  const claims = String(answer.headers["x-auth-token"]).split(".")[1]!;
  const { user } = JSON.parse(Buffer.from(claims, "base64url").toString());
  const rights: string[] = JSON.parse(user).permissions;
  // Refusals come with an empty body, on which `json()` would throw.
  const body = (answer.body ? answer.json() : undefined) as T;
  return { status: answer.statusCode, body, rights };
}
/**
 * Whoever asks need not be listed, as creating a group adds them to the owners.
 */
const chat = (...userIds: string[]) => ({
  name: "",
  rapid: true,
  ownerRestriction: { userIds, userGroupIds: [] },
});

test("everybody gets the own groups only, also those of a user group, with the rights in them", async () => {
  const { body: groups, rights } = await ask<Group[]>("u3");
  // Six lines of `CHATS` in first-groups.ts name anna.
  expect(groups.filter(({ rapid }) => rapid)).toHaveLength(6);
  const party = groups.find(({ name }) => name.startsWith("Christmas"))!;
  expect(rights).toEqual(expect.arrayContaining([`M#${party.id}`, `O#${party.id}`]));

  // Belongs to the party through a user group only: the group is visible, but the owner's right
  // `O#` is missing.
  const ofGrace = await ask<Group[]>("u29");
  expect(ofGrace.body.map(({ name }) => name)).toContain(party.name);
  expect(ofGrace.rights).not.toContain(`O#${party.id}`);
  expect((await ask<Group[]>("l1")).body).toEqual([]);
  const bench = (await ask<Group[]>("u11")).body.find(({ name }) => name === "New test bench")!;
  // The group exists, yet to somebody outside it the answer is the same as for one that doesn't.
  expect((await ask("u3", `/${bench.id}`)).status).toBe(404);
});

test("a new group belongs to who creates it; a chat of the same people is never a second one", async () => {
  const { body: created, rights } = await ask("u3", "", chat("u1"));
  // `toEqual` minds the order: the people asked for come first, the creator last.
  expect(created.ownerRestriction.userIds).toEqual(["u1", "u3"]);
  expect(rights).toContain(`O#${created.id}`);
  // The same pair from the other side leads to the existing chat; a third person makes it a
  // different one.
  expect((await ask("u1", "", chat("u3"))).body.id).toBe(created.id);
  expect((await ask("u1", "", chat("u3", "u4"))).body.id).not.toBe(created.id);
});

test("nobody begins a chat with somebody who has blocked the other", async () => {
  // Entered in one direction only, but the chat is refused in both. With u8 as a third, the block
  // no longer counts.
  world.blockedBy("u7").add("u3");
  expect((await ask("u3", "", chat("u7"))).status).toBe(412);
  expect((await ask("u7", "", chat("u3"))).status).toBe(412);
  expect((await ask("u3", "", chat("u7", "u8"))).status).toBe(200);
});

test("what one person does with a group concerns the others only where it should", async () => {
  const put = (userId: string, path: string, body: object) => ask(userId, path, body, "PUT");
  const groupsOf = async (userId: string) => (await ask<Group[]>(userId)).body;
  const idsOf = async (userId: string) => (await groupsOf(userId)).map(({ id }) => id);

  const { body: created } = await ask("u3", "", chat("u8", "u9"));
  const path = `/${created.id}`;
  // The mark belongs to u3, so u8 still reads `false` from the same group.
  expect((await put("u3", `${path}/member/favorite`, { favorite: true })).body.favorite).toBe(true);
  expect((await ask("u8", path)).body.favorite).toBe(false);

  // Hiding takes the chat off the list of u8 alone. It can still be fetched by its id, and the
  // next message brings it back.
  await put("u8", `${path}/hide`, { hide: true });
  expect([await idsOf("u8"), await idsOf("u9")]).toEqual([
    expect.not.arrayContaining([created.id]),
    expect.arrayContaining([created.id]),
  ]);
  expect((await ask("u8", `${path}/rapid`)).body.id).toBe(created.id);
  messagesOf(world).write(created.id, world.user("u9")!, { content: "Where are you?" });
  expect(await idsOf("u8")).toContain(created.id);

  const party = (await groupsOf("u29")).find(({ name }) => name.startsWith("Christmas"))!;
  // 403 and not 404, because u29 is a member, though not an owner.
  expect((await put("u29", `/${party.id}`, { name: "Mine" })).status).toBe(403);
  const left = await ask("u29", `/${party.id}/member/u29`, undefined, "DELETE");
  // Still in after leaving, since the user group brings u29 back.
  expect(left.body).toEqual({ currentUserInGroup: true });
  await put("u3", `${path}/trash`, { trash: true });
  expect(await idsOf("u9")).not.toContain(created.id);
});

test("the last messages are those of one's own groups", async () => {
  const latest = async (userId: string) => {
    const answer = await backEnd.inject({
      url: "/service/message/v1/group/latest",
      headers: { "x-auth-token": makeToken(world.user(userId)!, world) },
    });
    return Object.keys(answer.json().latest);
  };
  const ids = (await ask<Group[]>("u3")).body.map(({ id }) => id);
  // Makes sure there is something to compare, as an empty list would pass the next check.
  expect((await latest("u3")).length).toBeGreaterThan(3);
  // Holds in one direction: each group with a last message is one of u3's own, but a group without
  // messages may be missing from the latest.
  expect(ids).toEqual(expect.arrayContaining(await latest("u3")));
  expect(await latest("l1")).toEqual([]);
});

test("owners bring in members who have not registered yet", async () => {
  // Needs at least one invited person of this company among the demo users.
  const invited = world.users.find(
    ({ state, tenantKey }) => state === "INVITED" && tenantKey === "corvane",
  );
  const members = { userIds: [invited!.id, "u4"], userGroupIds: [] };
  const nobody = { userIds: [], userGroupIds: [] };
  // Names no owner at all, so u3 can act as one below only by having created the group.
  const group = {
    ...{ name: "Newcomers", rapid: false, readerRestriction: members },
    ...{ authorRestriction: nobody, ownerRestriction: nobody },
  };
  const { body: created } = await ask("u3", "", group);
  const code = (asking: string, userId: string) =>
    ask<{ code: string }>(asking, `/${created.id}/member/${userId}/invitation/code`);
  expect((await code("u3", invited!.id)).body.code).toMatch(/\w{6}/);
  // u4 is a member but no owner, so the guard refuses. One line on, an owner asks about u4, who
  // has no open invitation, and gets 404.
  expect((await code("u4", invited!.id)).status).toBe(403);
  expect((await code("u3", "u4")).status).toBe(404);
  const path = `/${created.id}/invitation/reminder`;
  expect((await ask("u3", path, { userId: invited!.id }, "PUT")).status).toBe(200);
});
