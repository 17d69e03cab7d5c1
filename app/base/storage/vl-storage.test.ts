import { nextTick, watchEffect } from "vue";
import { afterEach, expect, test, vi } from "vitest";
import { VlNonvolatileStorage } from "./nonvolatile-storage.service";
import { closeVlDatabase, openVlDatabase } from "./vl-database";

interface Entries {
  auth_token?: string;
  list?: { name: string }[];
}

/** The storage as it comes up at the next start of the app: nothing but the stored data is left. */
async function restart() {
  vi.resetModules();
  const { vlStorage } = await import("./vl-storage");
  await vlStorage.load();
  return { vlStorage, p: vlStorage.p as Entries };
}

function abort(this: IDBTransaction): void {
  this.abort();
}

afterEach(async () => {
  await (await openVlDatabase()).clear("items");
  vi.restoreAllMocks();
});

test("what is changed in place redraws what shows it and is there after a restart", async () => {
  const { vlStorage, p } = await restart();
  p.auth_token = "token";
  p.list = [{ name: "first" }];
  const shown: string[] = [];
  watchEffect(() => shown.push(p.list?.map(({ name }) => name).join(" ") ?? ""));

  const second = { name: "second" };
  p.list.push(second);
  p.list[1]!.name = "renamed";
  await nextTick();
  expect(shown.at(-1)).toBe("first renamed");

  await vlStorage.flush();
  expect((await restart()).p.list).toEqual([{ name: "first" }, { name: "renamed" }]);
});

test("of a map only what is changed is written, and removed ones are gone", async () => {
  const { vlStorage, p } = await restart();
  p.auth_token = "token";
  const users = vlStorage.map<{ alias: string }>("users");
  Object.assign(users, { u1: { alias: "Ann" }, u2: { alias: "Bo" }, u3: { alias: "Cy" } });
  await vlStorage.flush();

  // Written behind the storage's back: it stays only if the part with the item is not written again.
  const database = await openVlDatabase();
  const records = await database.getAll("items");
  const { key } = records.find(({ value }) => String(value).includes("Cy"))!;
  await database.put("items", { key, value: '{"u3":"untouched"}' });
  users.u1!.alias = "Anna";
  delete users.u2;
  await vlStorage.flush();

  const after = await restart();
  expect(after.vlStorage.map("users")).toEqual({ u1: { alias: "Anna" }, u3: "untouched" });
});

test("an id that is also the name of something in every object is one like others", async () => {
  const { vlStorage, p } = await restart();
  p.auth_token = "token";
  const ids = ["constructor", "__proto__", "toString"];
  const users = vlStorage.map<{ alias: string }>("users");
  expect(ids.map((id) => users[id])).toEqual([undefined, undefined, undefined]);
  for (const id of ids) users[id] = { alias: id };
  for (const id of ids) users[id]!.alias += "!";
  await vlStorage.flush();

  const after = (await restart()).vlStorage.map<{ alias: string }>("users");
  expect(ids.map((id) => after[id]?.alias)).toEqual(["constructor!", "__proto__!", "toString!"]);
  expect(Object.keys(after).sort()).toEqual(ids.toSorted());
  Reflect.deleteProperty(after, "constructor");
  expect(after.constructor).toBeUndefined();
});

test("what could not be written is written with the next change", async () => {
  const { vlStorage, p } = await restart();
  p.auth_token = "token";
  p.list = [{ name: "first" }];
  const commit = vi.spyOn(IDBTransaction.prototype, "commit").mockImplementation(abort);
  await vlStorage.flush();
  commit.mockRestore();
  expect((await restart()).p.list).toBeUndefined();

  p.auth_token = "renewed";
  await vlStorage.flush();
  expect((await restart()).p).toMatchObject({ auth_token: "renewed", list: [{ name: "first" }] });
});

test("a connection that the system has taken away is opened again", async () => {
  const { vlStorage, p } = await restart();
  const { openVlDatabase } = await import("./vl-database");
  (await openVlDatabase()).close();
  p.auth_token = "token";
  await vlStorage.flush();
  expect((await restart()).p.auth_token).toBe("token");
});

test("small items outlive a lost local storage; other data does not outlive the token", async () => {
  const { vlStorage, p } = await restart();
  const { VlNonvolatileStorage } = await import("./nonvolatile-storage.service");
  const storage = new VlNonvolatileStorage();
  storage.setItem("auth_token", "token");
  storage.setItem("appTheme", "DARK");
  p.list = [{ name: "private" }];
  await vlStorage.flush();

  localStorage.clear();
  const signedIn = await restart();
  expect(signedIn.p.auth_token).toBe("token");
  // Other windows learn of a sign-out there.
  expect(localStorage.getItem("vl-auth_token")).toBe('"token"');
  delete signedIn.p.auth_token;
  signedIn.vlStorage.keepLocally("auth_token", undefined);
  await signedIn.vlStorage.flush();
  const signedOut = await restart();
  expect(signedOut.p).toMatchObject({ appTheme: "DARK" });
  expect(signedOut.p.list).toBeUndefined();
});

test("a browser that forbids the local storage starts the app all the same", async () => {
  vi.stubGlobal("localStorage", undefined);
  const { vlStorage, p } = await restart();
  vlStorage.keepLocally("auth_token", (p.auth_token = "token"));
  await vlStorage.flush();
  expect((await restart()).p.auth_token).toBe("token");
  vi.unstubAllGlobals();
});

test("without a browser database small items still work and every read resolves", async () => {
  await closeVlDatabase();
  vi.stubGlobal("indexedDB", undefined);
  vi.resetModules();
  const { VlNonvolatileStorage } = await import("./nonvolatile-storage.service");
  const storage = new VlNonvolatileStorage();
  storage.setItem("flag", false);
  storage.setBigEntryInCache("big", [1, 2, 3]);

  expect(storage.getItem("flag", "default")).toBe("default");
  expect(storage.getStored("flag")).toBe(false);
  expect(await storage.getBigEntryInCache("big")).toBeUndefined();
  vi.unstubAllGlobals();
  await closeVlDatabase();
});

test("a large entry is read as it was written last", async () => {
  const storage = new VlNonvolatileStorage();
  storage.setBigEntryInCache("tasks", ["old"]);
  storage.setBigEntryInCache("tasks", ["new"]);
  expect(await storage.getBigEntryInCache("tasks")).toEqual(["new"]);
});
