/*
 * Runs the storage as several windows would, with an in-memory IndexedDB, and checks what each
 * window shows and what a later start finds. A window is a fresh set of modules with its own live
 * data, while the database, the local storage and the events of the page are common to all. Tests
 * mostly sign in, change entries in place, flush, and then open another window to read the result.
 * Because windows hear of each other with a delay, what should arrive there is awaited with
 * waitFor, while a flush is enough for what a new start reads.
 */
import { IDBFactory } from "fake-indexeddb";
import { Blob } from "node:buffer";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { nextTick, watchEffect } from "vue";
import type { OpenDatabase } from "./vl-database";

interface Alias {
  alias: string;
  unread?: number;
  isMuted?: boolean;
}

/**
 * A window of the app, as it comes up at a start: nothing but the stored data is left. Former ones live
 * on, and hear of its changes.
 */
async function openWindow() {
  // After the reset, an import makes new module instances. Without it, the second window would be
  // given the live data of the first, and the tests would pass without reading anything that was
  // stored.
  vi.resetModules();
  const [entries, { vlStorage }, { signInToken }, { openVlDatabase }] = await Promise.all([
    import("./stored-entry"),
    import("./vl-storage"),
    import("./sign-in-entries"),
    import("./vl-database"),
  ]);
  const { storedEntry, cachedEntry, cachedMap } = entries;
  // flush and forgetSignIn don't use "this", so tests may take them out of the object. load does,
  // which is why it is called on vlStorage itself below. The entries are declared before load, as
  // their owners do in the app.
  const window = {
    ...entries,
    ...vlStorage,
    openVlDatabase,
    token: signInToken,
    theme: storedEntry<string>("appTheme", { outlivesSignOut: true }),
    drafts: storedEntry<Record<string, string>>("drafts"),
    list: storedEntry<Alias[]>("list"),
    history: storedEntry<string[]>("history", { isOfWindow: true }),
    groups: cachedEntry<Alias[]>("groups"),
    users: cachedMap<Alias>("users"),
  };
  await vlStorage.load();
  return window;
}

async function openWhileTimePasses() {
  // Only setTimeout is faked. setImmediate stays real, so that each turn of the loop lets pending
  // work run before the clock moves on by 50 ms.
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  let isOpen = false;
  // Also set when the start fails: the loop then ends, and the returned promise passes the error
  // on to the test.
  const start = openWindow().finally(() => (isOpen = true));
  while (!isOpen) {
    await new Promise((done) => setImmediate(done));
    vi.advanceTimersByTime(50);
  }
  return start;
}

async function signIn() {
  const window = await openWindow();
  // The listener in writing.ts gives the sign-in its id when the token is set. Without a token,
  // the next load would call forgetSignIn and drop everything that doesn't belong to the device.
  window.token.value = "token";
  return window;
}

beforeEach(() => {
  vi.stubGlobal("indexedDB", new IDBFactory());
});
// Many spies sit on prototypes that all windows share, so a refused write or a delayed listener
// would otherwise go on into the next test.
afterEach(() => {
  vi.restoreAllMocks();
  vi.unstubAllGlobals();
});

test("what is changed in place redraws what shows it and is there after a restart", async () => {
  const { list, flush } = await signIn();
  list.value = [{ alias: "first" }];
  const shown: string[] = [];
  watchEffect(() => shown.push(list.value?.map(({ alias }) => alias).join(" ") ?? ""));

  const second = { alias: "second" };
  list.value.push(second);
  // The change goes through the list and not through the variable "second", because Vue notices
  // only what is changed through its reactive object. The effect runs again in the next tick,
  // hence the wait before the last text is looked at.
  list.value[1]!.alias = "renamed";
  await nextTick();
  expect(shown.at(-1)).toBe("first renamed");

  await flush();
  expect((await openWindow()).list.value).toEqual([{ alias: "first" }, { alias: "renamed" }]);
});

test("an id that is also the name of something in every object is one like others", async () => {
  const { users, flush } = await signIn();
  // In an ordinary object, "constructor" and "toString" would be found before anything was stored,
  // and assigning to "__proto__" would set the prototype instead of adding a key. The second loop
  // changes the stored records in place, so that noting a change by its path is tried with these
  // names too.
  const ids = ["constructor", "__proto__", "toString"];
  expect(ids.map((id) => users.items[id])).toEqual([undefined, undefined, undefined]);
  for (const id of ids) users.items[id] = { alias: id };
  for (const id of ids) users.items[id]!.alias += "!";
  await flush();

  const after = (await openWindow()).users.items;
  expect(ids.map((id) => after[id]?.alias)).toEqual(["constructor!", "__proto__!", "toString!"]);
  expect(Object.keys(after).sort()).toEqual(ids.toSorted());
  Reflect.deleteProperty(after, "constructor");
  expect(after.constructor).toBeUndefined();
});

test("two windows of one person keep each other's changes, and show them", async () => {
  const one = await signIn();
  Object.assign(one.users.items, { ann: { alias: "Ann" }, bo: { alias: "Bo" } });
  one.drafts.value = { g1: "one" };
  one.history.value = ["one"];
  await one.flush();
  const other = await openWindow();
  // Taken before the change and looked at again at the end: news must be worked into the record
  // that is already there, since a component may hold it. A replaced record would leave this one
  // at "Ann".
  const shown = other.users.items.ann!;

  one.users.items.ann!.alias = "Anna";
  one.users.items.cy = { alias: "Cy" };
  one.drafts.value.g1 = "changed";
  one.history.value = ["one", "more"];
  other.users.items.bo!.alias = "Bob";
  other.drafts.value!.g2 = "two";
  await Promise.all([one.flush(), other.flush()]);

  const users = { ann: { alias: "Anna" }, bo: { alias: "Bob" }, cy: { alias: "Cy" } };
  const drafts = { g1: "changed", g2: "two" };
  // Watched only once both have written. Taking over the other window's change must not count as a
  // change of one's own, or the two would go on writing the same values in turn.
  const put = vi.spyOn(IDBObjectStore.prototype, "put");
  for (const window of [one, other]) {
    await vi.waitFor(() => expect(window.users.items).toEqual(users));
    await vi.waitFor(() => expect(window.drafts.value).toEqual(drafts));
    await window.flush();
  }
  expect(put).not.toHaveBeenCalled();
  expect(shown.alias).toBe("Anna");
  // The history is declared with isOfWindow, so this window keeps what it began with, although the
  // other one has stored "more" since.
  expect(other.history.value).toEqual(["one"]);

  const next = await openWindow();
  expect([next.users.items, next.drafts.value]).toEqual([users, drafts]);
});

test("of one record, two windows keep the fields that each has changed at the same moment", async () => {
  const one = await signIn();
  one.users.items.ann = { alias: "Ann", unread: 4 };
  one.users.items.bo = { alias: "Bo" };
  await one.flush();
  const other = await openWindow();

  // Neither has heard of the other when it writes.
  one.users.items.ann.unread = 5;
  other.users.items.ann!.isMuted = true;
  // A removal wins over a change to a field of the same record: "bo" stays away in both windows,
  // although the other one sets its unread count at the same moment. Of "ann", both fields stay,
  // as 5 and true.
  delete one.users.items.bo;
  other.users.items.bo!.unread = 1;
  await Promise.all([one.flush(), other.flush()]);

  const users = { ann: { alias: "Ann", unread: 5, isMuted: true } };
  for (const window of [one, other]) {
    await vi.waitFor(() => expect(window.users.items).toEqual(users));
  }
  expect((await openWindow()).users.items).toEqual(users);
});

test("a window that only looks, or begins an entry, leaves what another has stored meanwhile", async () => {
  const one = await signIn();
  await one.flush();
  const other = await openWindow();
  one.users.items.ann = { alias: "Ann" };
  one.drafts.value = { g1: "one" };
  await one.flush();
  // Looking at the map must not store an empty one over "ann".
  expect(other.users.items).toEqual({});
  // This window hasn't heard of g1 yet and begins with an empty object. Only g2 is its own change,
  // so the flush has to add it to the stored { g1: "one" } and not put { g2: "two" } in its place.
  other.drafts.value ??= {};
  other.drafts.value.g2 = "two";
  await other.flush();

  const next = await openWindow();
  expect(next.users.items).toEqual({ ann: { alias: "Ann" } });
  expect(next.drafts.value).toEqual({ g1: "one", g2: "two" });
});

test("what another window writes right after this one shows, however late this one hears of its own", async () => {
  const one = await signIn();
  one.users.items.ann = { alias: "Ann" };
  await one.flush();
  const other = await openWindow();
  const aMoment = () => new Promise((done) => setTimeout(done, 50));

  let hear = () => {};
  const isBusy = new Promise<void>((done) => (hear = done));
  const { addEventListener } = IDBTransaction.prototype;
  const listen = vi.spyOn(IDBTransaction.prototype, "addEventListener");
  // Listeners that are added from here on hear of their event only after hear() is called. The
  // transaction itself goes through at its usual pace, so "Anna" is in the database while the
  // window that wrote it doesn't know that yet.
  listen.mockImplementation(function (this: IDBTransaction, type: string, listener: unknown) {
    const late = (event: Event) => void isBusy.then(() => (listener as EventListener)(event));
    addEventListener.call(this, type, late);
  });
  other.users.items.ann!.alias = "Anna";
  const written = other.flush();
  await aMoment();
  // Taken away before the first window writes, because both use the same prototype. The listeners
  // that were already wrapped stay late.
  listen.mockRestore();

  one.users.items.ann.alias = "Annika";
  await one.flush();
  await aMoment();
  // Only now does the window learn that "Anna" was written, after "Annika" has been stored. It
  // must not take its own older text for the newest.
  hear();
  await written;
  await vi.waitFor(() => expect(other.users.items.ann!.alias).toBe("Annika"));
});

test("what is being typed stays while another window's changes arrive", async () => {
  const one = await signIn();
  one.drafts.value = { g1: "" };
  await one.flush();
  const other = await openWindow();
  other.drafts.value!.g1 = "typed before";
  await other.flush();
  one.drafts.value.g1 = "being typed";
  // Nothing is flushed here. The wait gives the news of "typed before" time to arrive, and it must
  // not replace a text that has been changed since and is not written yet.
  await new Promise((done) => setTimeout(done, 50));
  expect(one.drafts.value.g1).toBe("being typed");
});

test("a page that goes at once leaves what was typed, whatever is being written", async () => {
  const { drafts, users, flush } = await signIn();
  drafts.value = { g1: "first" };
  await flush();
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  // About a million characters, so that the flush below is still busy when the page goes. It isn't
  // awaited, and with setTimeout faked no delayed write can save the last words either: they have
  // to be left at once, while pagehide is handled.
  for (let id = 0; id < 1000; id++) users.items[id] = { alias: "x".repeat(1000) };
  void flush();
  drafts.value.g1 = "last words";
  dispatchEvent(new Event("pagehide"));
  vi.useRealTimers();
  expect((await openWindow()).drafts.value).toEqual({ g1: "last words" });
});

test("of two windows, the one that hears last of the end of a sign-in knows what was written last", async () => {
  const ending = await signIn();
  // Belongs to the first window, because it is imported before openWindow resets the modules. The
  // import after that gives the functions of the second window. Swapping these lines would let the
  // wrong window end the sign-in.
  const { leaveBehind } = await import("./left-behind");
  const window = await openWindow();
  const { addToLeftBehind, personNamed } = await import("./left-behind");
  ending.storedEntry("newMessage").value = { a: "The", b: "Theirs" };
  leaveBehind("u1");
  const drafts = window.storedEntry<Record<string, string>>("newMessage");
  drafts.value ??= {};
  drafts.value.a = "The ferry";
  // What is in the database need not have reached the other window.
  await window.flush();
  addToLeftBehind("u1");
  // The window with the newer text writes first and the one with the older text last. The result
  // still has to have "The ferry" from the one and b from the other, so the order of writing must
  // not decide.
  await window.flush();
  await ending.flush();

  const left = { newMessage: { a: "The ferry", b: "Theirs" } };
  expect((await openWindow()).liveData.leftBehind).toEqual({ [personNamed("u1")]: left });
});

test("what was begun in one window and gone on with in another stays whole when the sign-in ends there", async () => {
  const ending = await signIn();
  const { leaveBehind } = await import("./left-behind");
  const words = ending.storedEntry<Record<string, string>>("newMessage");
  const window = await openWindow();
  const { addToLeftBehind, personNamed } = await import("./left-behind");
  const begun = window.storedEntry<Record<string, string>>("newMessage");
  begun.value = { a: "The" };
  await window.flush();
  await vi.waitFor(() => expect(words.value).toEqual({ a: "The" }));
  words.value!.a = "The ferry";
  await ending.flush();
  // From here on both windows know "The ferry". The next words exist only in the window that ends
  // the sign-in, so the other one adds an older text to what is left behind, and that must not
  // win.
  await vi.waitFor(() => expect(begun.value).toEqual({ a: "The ferry" }));
  words.value!.a = "The ferry leaves";
  leaveBehind("u1");
  addToLeftBehind("u1");
  await Promise.all([ending.flush(), window.flush()]);
  const left = { newMessage: { a: "The ferry leaves" } };
  expect((await openWindow()).liveData.leftBehind).toEqual({ [personNamed("u1")]: left });
});

test("a file that waits for its owner stays one, also when another window hears of the end", async () => {
  const ending = await signIn();
  const { leaveBehind } = await import("./left-behind");
  ending.storedEntry("unsavedMessages").value = { m1: new Blob(["x"]) };
  await ending.flush();
  const window = await openWindow();
  const { addToLeftBehind, personNamed } = await import("./left-behind");
  leaveBehind("u1");
  addToLeftBehind("u1");
  await Promise.all([ending.flush(), window.flush()]);
  // A Blob has no fields of its own to copy, so a merge that went into it as into a plain object
  // would leave an empty object here.
  const left = { unsavedMessages: { m1: expect.any(Blob) } };
  expect((await openWindow()).liveData.leftBehind).toEqual({ [personNamed("u1")]: left });
});

test("what was taken back right before a page went stays nowhere", async () => {
  const other = await signIn();
  await other.flush();
  const one = await openWindow();
  one.drafts.value = { g1: "m" };
  await one.flush();
  await vi.waitFor(() => expect(other.drafts.value?.g1).toBe("m"));
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  // The database still has "m". The last words therefore have to tell of the removal itself: if
  // they held only the values that are present, the text would be back at the next start.
  delete one.drafts.value.g1;
  dispatchEvent(new Event("pagehide"));
  vi.useRealTimers();
  const key = Object.keys(localStorage).find((name) => name.startsWith("vlLastWords"))!;
  // A browser sends this event only to other documents, and here all windows share one, so the
  // test sends it by hand.
  dispatchEvent(new StorageEvent("storage", { key, newValue: localStorage.getItem(key) }));
  expect(localStorage.getItem(key), "for the next page, until it is written").not.toBeNull();
  await vi.waitFor(() => expect(localStorage.getItem(key)).toBeNull());
  await vi.waitFor(() => expect(other.drafts.value?.g1).toBeUndefined());
  expect((await openWindow()).drafts.value?.g1).toBeUndefined();
});

test("a page that begins finds last words also where another window takes them over meanwhile", async () => {
  const { drafts, flush } = await signIn();
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  drafts.value = { g1: "m" };
  await flush();
  delete drafts.value.g1;
  dispatchEvent(new Event("pagehide"));
  vi.useRealTimers();

  const { getAll } = IDBObjectStore.prototype;
  // load reads the last words before it begins with the database. Removing them at the moment of
  // getAll stands for another window that has just taken them over; a start that looked for them
  // only afterwards would show "m" again.
  vi.spyOn(IDBObjectStore.prototype, "getAll").mockImplementation(function (this: IDBObjectStore) {
    for (const key of Object.keys(localStorage)) {
      if (key.startsWith("vlLastWords")) localStorage.removeItem(key);
    }
    return getAll.call(this);
  });
  expect((await openWindow()).drafts.value?.g1).toBeUndefined();
});

test("a start takes what the host page has read, and hears what another window has written since", async () => {
  const { list, flush, openVlDatabase } = await signIn();
  list.value = [{ alias: "stored" }];
  await flush();
  const database = await openVlDatabase();
  const [items, cache] = await Promise.all([database.getAll("items"), database.getAll("cache")]);
  const early = items.find(({ key }) => key.endsWith("/list"))!;
  // Changes only the copy that was read; the database keeps "stored". The two texts tell where the
  // new window has its value from.
  early.value = [{ alias: "read early" }];
  const otherWindows = new BroadcastChannel("vl-storage");
  window.firstRecords = { reading: Promise.resolve({ items, cache }), otherWindows };
  const next = await openWindow();
  expect(next.list.value).toEqual([{ alias: "read early" }]);
  expect(window.firstRecords).toBeUndefined();

  // It was on its way while the page was busy with its code.
  const news = { store: "items", records: [{ place: "list", key: early.key }] };
  // The news names a place and a key but carries no value. The window has to read the record
  // itself, and so comes to "stored".
  otherWindows.onmessage?.({ data: news } as MessageEvent);
  await vi.waitFor(() => expect(next.list.value).toEqual([{ alias: "stored" }]));
});

test("where the host page never gets an answer, the app reads what is stored", async () => {
  const { drafts, flush } = await signIn();
  drafts.value = { g1: "typed" };
  await flush();
  const otherWindows = new BroadcastChannel("vl-storage");
  // This promise never settles, so only the passing of time can end the wait for the host page.
  // That is why the window is opened with a clock that moves.
  window.firstRecords = { reading: new Promise(() => {}), otherWindows };
  expect((await openWhileTimePasses()).drafts.value).toEqual({ g1: "typed" });
});

test("what a person types stays theirs in a window that has not loaded the code for it yet", async () => {
  const one = await signIn();
  await one.flush();
  const other = await openWindow();
  const openEntry = (window: typeof one, name: string) =>
    window.storedEntry<Record<string, string>>(name);
  openEntry(one, "comments").value = { t1: "written" };
  one.cachedMap<Alias>("photos").items.p1 = { alias: "Pier" };
  await one.flush();
  vi.useFakeTimers({ toFake: ["setTimeout"] });
  // With setTimeout faked, this entry travels only as last words, whereas "comments" was flushed
  // and is told of as a record. Both ways have to work for a name that the other window hasn't
  // declared.
  openEntry(one, "answers").value = { q1: "last words" };
  dispatchEvent(new Event("pagehide"));
  vi.useRealTimers();
  const key = Object.keys(localStorage).find((name) => name.startsWith("vlLastWords"))!;
  dispatchEvent(new StorageEvent("storage", { key }));
  await vi.waitFor(() => expect(localStorage.getItem(key)).toBeNull());

  for (const window of [other, await openWindow()]) {
    const values = () => ["comments", "answers"].map((name) => openEntry(window, name).value);
    await vi.waitFor(() => expect(values()).toEqual([{ t1: "written" }, { q1: "last words" }]));
  }
  // A key of the sign-in has its prefix before the name. One that begins with the name would be a
  // setting of the device, which is what writing.ts takes an undeclared name for, and would
  // outlive the sign-in.
  const keys = await (await other.openVlDatabase()).getAllKeys("items");
  expect(keys.filter((name) => /^(comments|answers)/.test(name))).toEqual([]);

  await vi.waitFor(() => expect(other.liveData).toHaveProperty("photos.p1"));
  other.forgetSignIn();
  expect(other.liveData).not.toHaveProperty("photos");
});

/** As on a full disk: what is stored can be read, and never changed. */
function refuseWrites(): void {
  const { transaction } = IDBDatabase.prototype;
  vi.spyOn(IDBDatabase.prototype, "transaction").mockImplementation(function (
    this: IDBDatabase,
    stores,
    mode,
  ) {
    // Reading goes on through the real method, and the local storage isn't touched, so tests can
    // tell which of the two stores a value came from.
    if (mode === "readwrite") throw new DOMException("Full", "QuotaExceededError");
    return transaction.call(this, stores, mode);
  });
}

test("who signs out stays signed out, also where the disk is full", async () => {
  const { token, drafts, flush, forgetSignIn } = await signIn();
  drafts.value = { g1: "private" };
  await flush();
  refuseWrites();
  token.value = undefined;
  forgetSignIn();
  // The removal fails as well, and "private" is still in the database. flush reports such an error
  // instead of throwing it, and the next start must not show what is left.
  await flush();
  const signedOut = await openWindow();
  expect([signedOut.token.value, signedOut.drafts.value]).toEqual([undefined, undefined]);

  // There is room again: what was left goes.
  vi.restoreAllMocks();
  // Without a token, load calls forgetSignIn, which begins the removal anew, and flush waits for
  // it.
  const later = await openWindow();
  await later.flush();
  const left = await (await later.openVlDatabase()).getAll("items");
  expect(JSON.stringify(left)).not.toMatch(/private|"token"/);
  localStorage.clear();
  expect((await openWindow()).token.value).toBeUndefined();
});

test("the newest setting counts, whichever store has it", async () => {
  const { theme, token, flush } = await signIn();
  theme.value = "LIGHT";
  await flush();
  vi.spyOn(Storage.prototype, "setItem").mockImplementation(() => {
    throw new DOMException("Full", "QuotaExceededError");
  });
  // Gives the second change a later time than the first, as the stores are compared by time.
  // "LIGHT" is still in the local storage and "DARK" only in the database, so the database has to
  // win here. Further down it is the other way round.
  await new Promise((done) => setTimeout(done, 2));
  theme.value = "DARK";
  await flush();
  vi.restoreAllMocks();
  expect((await openWindow()).theme.value).toBe("DARK");

  // Phones empty the local storage when they need room.
  localStorage.clear();
  const after = await openWindow();
  expect([after.theme.value, after.token.value]).toEqual(["DARK", token.value]);
  expect(localStorage.getItem("vl-auth_token")).toBe('"token"');

  refuseWrites();
  await new Promise((done) => setTimeout(done, 2));
  after.theme.value = "LIGHT";
  await after.flush();
  expect((await openWindow()).theme.value).toBe("LIGHT");
});

test.each([
  {
    what: "a text that was cut off",
    spoil: async (database: OpenDatabase) => {
      const record = (await database.getAll("cache")).at(-1)!;
      const value = String(record.value).slice(0, 10);
      await database.put("cache", { ...record, value });
    },
    kept: true,
  },
  {
    what: "a local storage with half a text",
    spoil: async () => localStorage.setItem("vl-appTheme", '"DAR'),
    kept: true,
  },
  {
    what: "a record that can't be read",
    spoil: async () => {
      // Fails for both stores until the mocks are restored, so the drafts have to be found by
      // another way than getAll.
      vi.spyOn(IDBObjectStore.prototype, "getAll").mockImplementation(() => {
        throw new DOMException("Failed to read large IndexedDB value", "DataError");
      });
    },
    kept: true,
  },
  {
    what: "the database of a later version",
    spoil: async (database: OpenDatabase) => {
      const { name, version } = database;
      // A connection that stays open would hold up the upgrade. Afterwards the app asks for a
      // lower version than the stored one, which IndexedDB refuses.
      database.close();
      await new Promise((done) => {
        const request = indexedDB.open(name, version + 1);
        request.onsuccess = () => done(request.result.close());
      });
    },
    kept: true,
  },
])("$what stops no start", async ({ spoil }) => {
  const { theme, drafts, users, flush, openVlDatabase } = await signIn();
  theme.value = "DARK";
  drafts.value = { g1: "typed" };
  users.items.ann = { alias: "Ann" };
  users.items.bo = { alias: "Bo" };
  await flush();
  await spoil(await openVlDatabase());

  const after = await openWindow();
  expect([after.theme.value, after.drafts.value]).toEqual(["DARK", { g1: "typed" }]);
  // Either all of a map is there, or it is loaded again.
  expect([0, 2]).toContain(Object.keys(after.users.items).length);
  after.users.items.cy = { alias: "Cy" };
  await after.flush();
  vi.restoreAllMocks();
  expect((await openWindow()).users.items.cy).toEqual({ alias: "Cy" });
});

test("of a map, only the parts with changed items are written", async () => {
  const { users, flush } = await signIn();
  for (let id = 0; id < 500; id++) users.items[id] = { alias: "x" };
  await flush();
  // Watched only after all 500 items are stored. Item 7 then marks just the part it belongs to,
  // which makes one put.
  const put = vi.spyOn(IDBObjectStore.prototype, "put");
  users.items[7]!.alias = "changed";
  await flush();
  expect(put).toHaveBeenCalledOnce();
});

test("what could not be written is written with the next change", async () => {
  const { drafts, list, flush } = await signIn();
  await flush();
  refuseWrites();
  drafts.value = { g1: "typed" };
  await flush();
  vi.restoreAllMocks();
  // Room alone starts no write. This change does, and it has to bring along the drafts that were
  // refused before.
  list.value = [];
  await flush();
  expect((await openWindow()).drafts.value).toEqual({ g1: "typed" });
});

test("a connection that the system has taken away is opened again", async () => {
  const { drafts, flush, openVlDatabase } = await signIn();
  (await openVlDatabase()).close();
  drafts.value = { g1: "typed" };
  await flush();
  expect((await openWindow()).drafts.value).toEqual({ g1: "typed" });
});

test("nobody gets what belongs to another sign-in, also from a window that still has it", async () => {
  const former = await signIn();
  former.drafts.value = { g1: "private" };
  await former.flush();
  const next = await openWindow();
  next.token.value = undefined;
  // Has to come before the new token: the listener gives an id only where there is none, so the
  // next person would otherwise go on under the former id and share its entries.
  next.forgetSignIn();
  next.token.value = "next";
  next.drafts.value = { g2: "mine" };
  await next.flush();

  former.drafts.value.g1 = "more";
  await former.flush();
  expect(next.drafts.value).toEqual({ g2: "mine" });
  expect((await openWindow()).drafts.value).toEqual({ g2: "mine" });
});

test("a browser that forbids the local storage starts the app all the same", async () => {
  // The token then exists only in the database, so the flush has to be over before the next window
  // opens.
  vi.stubGlobal("localStorage", undefined);
  const { drafts, flush } = await signIn();
  drafts.value = { g1: "typed" };
  await flush();
  const after = await openWindow();
  expect([after.token.value, after.drafts.value]).toEqual(["token", { g1: "typed" }]);
});

test.each([
  { what: "no database", database: undefined },
  { what: "a database that never answers", database: { open: () => new IDBOpenDBRequest() } },
])("with $what, the app starts and small items are kept", async ({ database }) => {
  const { theme } = await signIn();
  theme.value = "DARK";
  vi.stubGlobal("indexedDB", database);
  const after = await openWhileTimePasses();
  expect([after.theme.value, after.token.value]).toEqual(["DARK", "token"]);
  after.drafts.value = { g1: "typed" };
  await after.flush();
});

test("a window that began before the database answered joins the others when it does", async () => {
  const one = await signIn();
  one.drafts.value = { g1: "one" };
  await one.flush();

  vi.useFakeTimers({ toFake: ["setTimeout"] });
  const open = vi.spyOn(indexedDB, "open");
  open.mockImplementationOnce((...question) => {
    // Runs before the database can answer, so the wait for it is over and the app starts with
    // nothing. The request is a real one and answers later; only then do the writers start, and g2
    // joins the stored g1.
    queueMicrotask(() => vi.advanceTimersByTime(10_000));
    return IDBFactory.prototype.open.apply(indexedDB, question);
  });
  const other = await openWindow();
  vi.useRealTimers();
  expect(other.drafts.value).toBeUndefined();
  other.drafts.value ??= {};
  other.drafts.value.g2 = "two";

  const drafts = { g1: "one", g2: "two" };
  await vi.waitFor(() => expect(other.drafts.value).toEqual(drafts));
  await other.flush();
  await vi.waitFor(() => expect(one.drafts.value).toEqual(drafts));
});

test("of what the version before has stored side by side, the sign-in and the device's settings stay", async () => {
  localStorage.setItem("vl-auth_token", '"token"');
  // Opened only to have the database with its stores. What it has stored is cleared below, so that
  // the next start finds nothing but the older layout, in which names have no sign-in before them.
  const before = await openWindow();
  const database = await before.openVlDatabase();
  const stored = {
    namesOfLocalItems: ["auth_token", "lastUsedUseremail"],
    auth_token: "token",
    lastUsedUseremail: "anna@corvane.example",
    appTheme: "DARK",
    list: [{ alias: "of a list" }],
    "users/17": '{"u1":{"alias":"Müller"}}',
  };
  localStorage.clear();
  await database.clear("items");
  for (const [key, value] of Object.entries(stored)) await database.put("items", { key, value });

  const after = await openWindow();
  expect([after.token.value, after.theme.value]).toEqual(["token", "DARK"]);
  expect(localStorage.getItem("vl-lastUsedUseremail")).toContain("anna");
  expect(JSON.stringify(localStorage)).not.toMatch(/Müller|of a list/);

  // Whoever was signed in goes on, and what is stored from now on is there again.
  after.list.value = [{ alias: "new" }];
  await after.flush();
  expect((await openWindow()).list.value).toEqual([{ alias: "new" }]);
  // A part of a map under its old key is of no use to the new layout and has to be gone once flush
  // has waited for the removal.
  expect(await database.getAllKeys("items")).not.toContain("users/17");
});
