/*
 * Checks the user service by injecting requests into a demo back end and by looking into the world
 * behind it. The tests share one world and nothing is reset between them, so a person who is
 * deleted or locked stays so. That is why these tests take people whom no other test here needs:
 * u20, u21, u22 and u35.
 */
import { expect, test } from "vitest";
import { groupsOf } from "../group/groups";
import { createDemoBackEnd } from "../server";
import { makeToken } from "../token";
import { World } from "../world";

const world = new World();
const backEnd = createDemoBackEnd(world);

/** Asks the user service as a person of the demo company. */
async function ask(
  userId: string,
  method: "GET" | "POST" | "PUT" | "DELETE",
  path: string,
  body?: object,
) {
  // The token is made anew for each call. world.user also finds those who are deleted, so a test
  // can ask as somebody whose account is gone.
  const headers = { "x-auth-token": makeToken(world.user(userId)!, world) };
  const url = `/service/user/v1${path}`;
  const answer = await backEnd.inject({ method, url, headers, payload: body });
  // An empty body is not parsed, as json() would throw on it.
  return { status: answer.statusCode, body: answer.body ? answer.json() : undefined };
}

test("people see those of their own company, without what only the back end knows", async () => {
  const { body } = await ask("u3", "GET", "?ids=u1&ids=l1&ids=nobody");
  expect(body).toMatchObject([{ id: "u1", firstname: "Ada", blockedByMe: false }]);
  expect(body[0]).not.toHaveProperty("password");
});

test("a search finds the beginnings of names, and tells how many there are", async () => {
  // Decoded, the value is "mu an"; the two beginnings together leave only u3.
  const found = await ask("u3", "GET", "/search?value=mu%20an&limit=21");
  expect(found.body.users.map(({ id }: { id: string }) => id)).toEqual(["u3"]);
  const { body } = await ask("u3", "GET", "/search/advanced?&limit=5");
  expect(body.users).toHaveLength(5);
  // The limit cuts the list but not the count: five people come, and fullCount still tells of all
  // who match.
  expect(body.fullCount).toBeGreaterThan(50);
});

test("roles change by an administrator only, and with them the person's record", async () => {
  expect((await ask("u3", "PUT", "/u4/admin", { enabled: true })).status).toBe(403);
  const before = world.user("u4")!.lastModified;
  await ask("u1", "PUT", "/u4/admin", { enabled: true });
  expect(world.user("u4")).toMatchObject({ admin: true });
  // Accounts start with a fixed time, so another value shows that the change has been stamped.
  expect(world.user("u4")!.lastModified).not.toBe(before);
});

test("user groups name their members and select by profile", async () => {
  // Only u3 is asked for by id; the others have to come in through ug6. Further members would not
  // fail the test.
  const { body } = await ask("u1", "PUT", "/search", { userIds: ["u3"], userGroupIds: ["ug6"] });
  expect(body.users.map(({ id }: { id: string }) => id)).toEqual(
    expect.arrayContaining(["u1", "u2", "u3", "u5"]),
  );
});

test("the rule of a user group that is taken away stays away", async () => {
  const load = async () =>
    (await ask("u1", "GET", "/usergroup/admin")).body.find(
      ({ id }: { id: string }) => id === "ug2",
    );
  const { userVisibility, ...rest } = await load();
  expect(userVisibility).toBeDefined();
  // The group goes back without its rule. If the call merged the body into the old record instead
  // of replacing it, the rule would be there again on the next load.
  await ask("u1", "PUT", "/usergroup/ug2", rest);
  expect(await load()).toEqual(rest);
});

test("an account that is gone can neither be changed nor used", async () => {
  await ask("u1", "DELETE", "/u20/profile");
  expect((await ask("u1", "PUT", "/u20/profile", { firstname: "Neo" })).status).toBe(404);
  await ask("u1", "PUT", "/u21/lock", { enabled: true });
  // A deleted account and a locked one are both turned away, though each sends a token that was
  // made for it.
  for (const id of ["u20", "u21"]) expect((await ask(id, "GET", "/u1")).status).toBe(401);
});

test("whoever is deleted is known as such to those who ask by id, and in no list", async () => {
  // The value is read before the deletion, to see at the end that others may use it again.
  const { id, custom6: value } = world.user("u22")!;
  await ask("u1", "DELETE", `/${id}/profile`);
  // Nothing but these three properties may be left: toEqual fails on a name or any other value
  // that is still sent.
  const record = { id, state: "DELETED", lastModified: expect.any(String) };
  expect((await ask("u3", "GET", `?ids=${id}`)).body).toEqual([record]);
  expect((await ask("u3", "GET", `/${id}`)).body).toEqual(record);
  // Even a search that names the id finds nobody, as it starts from the accounts that are not
  // deleted.
  const { users } = (await ask("u3", "PUT", "/search", { userIds: [id], userGroupIds: [] })).body;
  expect(users).toEqual([]);
  const validate = { customFieldId: "6", value };
  expect((await ask("u3", "PUT", "/customfield/validate", validate)).status).toBe(200);
});

test("of somebody who is deleted neither the photo nor the birthday stays, nor a place in groups", async () => {
  const traces = async () => {
    const headers = { "x-auth-token": makeToken(world.user("u3")!, world) };
    const photo = await backEnd.inject({ url: "/service/image/v1/user/u35/avatar", headers });
    const calendars = await backEnd.inject({ url: "/service/content/v1/calendar", headers });
    const shipping = groupsOf(world).find(world.user("u3")!, "g1")!;
    const isMember = shipping.readerRestriction.userIds.includes("u35");
    return [photo.statusCode, calendars.body.includes('"u35"'), isMember];
  };
  // The first round proves that all three traces exist, so their absence in the second one comes
  // from the deletion.
  expect(await traces()).toEqual([200, true, true]);
  await ask("u1", "DELETE", "/u35/profile");
  expect(await traces()).toEqual([404, false, false]);
});

test("an import runs once, and a new one never takes the place of another", async () => {
  const begin = (filename: string) =>
    ask("u1", "POST", "/import", { filename, definitions: [], records: [] });
  const [first, second] = [await begin("a.csv"), await begin("b.csv")];
  // Were ids counted from the length of the list, c.csv would get the one that b.csv has: two
  // imports, less one, plus one makes two again.
  await ask("u1", "DELETE", `/import/${first.body.id}`);
  await begin("c.csv");
  const path = `/import/${second.body.id}`;
  expect((await ask("u1", "GET", path)).body.filename).toBe("b.csv");
  const run = () => ask("u1", "PUT", `${path}/process`, { action: "RUN" });
  // The second call starts only when the first has been answered, so it meets an import that has
  // already run.
  expect([(await run()).status, (await run()).status]).toEqual([200, 409]);
});
