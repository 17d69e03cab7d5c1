/*
 * Runs the user cache against a small back end in memory and a faked clock. Questions for people
 * go through getUser and are batched by timers, so a test has to advance the clock before it can
 * await an answer. Records also enter through take, noteChange and the refreshes, and the wrappers
 * handed out earlier are expected to change along with them. The later tests cover start,
 * sign-out, failures and absence, mostly by emitting app events or by replacing a single answer of
 * the back end.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { setTable, useTables } from "@/base/language/texts";
import { RequestFailure } from "@/base/requests/http-client";
import { UserService } from "@/base/session/user.service";
import { cachedMap, liveData } from "@/base/storage/stored-entry";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { inject, provide } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import type { User } from "./user";
import { UserCacheService } from "./user-cache.service";
import { UserDataService } from "./user-data.service";

/**
 * The device's own zone, so that a record made here gives no reason to report a time zone.
 */
const { timeZone: timezone } = Intl.DateTimeFormat().resolvedOptions();

function makeUser(id: string, changes: Partial<User> = {}): User {
  const user = { id, firstname: "Anna", lastname: "Müller", state: "CONFIRMED", enabled: true };
  // The changes come last and thus win over the defaults, including lastModified, which a test
  // raises to mark a newer record.
  return { ...user, language: "en", timezone, lastModified: 1, ...changes } as User;
}

let isSignedIn: boolean;
let backEnd: Map<string, User>;
/**
 * One entry for each call of loadUsers, holding the ids of that batch.
 */
let requested: string[][];
/**
 * These mocks are created once and outlive a test, so their recorded calls add up unless a test
 * clears them.
 */
const data = {
  loadUsers: vi.fn(async (ids: readonly string[]) => {
    requested.push([...ids]);
    // An unknown id simply adds nothing, so the answer can be shorter than the question.
    return ids.flatMap((id) => backEnd.get(id) ?? []);
  }),
  loadUser: vi.fn(async (id: string) => backEnd.get(id)!),
  loadCurrentUser: vi.fn(async () => backEnd.get("me")!),
};

beforeEach(() => {
  // A Wednesday, in local time; the schedules further down count on that.
  vi.useFakeTimers({ now: new Date("2026-12-23T10:00:00") });
  setTable("en", {
    "common.label.loading_error_user_name": "Error loading user",
    "common.label.deleted_user_name": "Deleted user",
    "common.text.loading": "loading…",
  });
  void useTables(["en"]);
  isSignedIn = true;
  requested = [];
  backEnd = new Map([["me", makeUser("me")]]);
  provide(UserDataService, data);
  provide(UserService, {
    signedIn: () => isSignedIn,
    getUserId: () => (isSignedIn ? "me" : undefined),
    signOut: vi.fn(),
  });
});

const range = (count: number) => Array.from({ length: count }, (_, index) => `u${index}`);

test("people are asked for together, some time after the last question", async () => {
  for (const id of range(40)) backEnd.set(id, makeUser(id));
  const cache = inject(UserCacheService);
  const answers = range(20).map((id) => cache.getUser(id));
  await vi.advanceTimersByTimeAsync(300);
  // Asks for the first twenty again: 60 questions, but 40 different people.
  answers.push(...range(40).map((id) => cache.getUser(id)));
  // The first questions are 1299 ms old by now and still unsent, because the later ones started
  // the wait of one second anew.
  await vi.advanceTimersByTimeAsync(999);
  expect(requested).toEqual([]);

  await vi.advanceTimersByTimeAsync(1);
  // A request names at most 30 people, so 40 are split into 30 and 10.
  expect(requested.map((ids) => ids.length)).toEqual([30, 10]);
  const [first] = await Promise.all(answers);
  expect(first?.smallProfile).toMatchObject({
    userDisplayName: "Müller, Anna",
    userDisplayNameShort: "A Müller",
    userSortName: "mulleranna",
  });
});

test("the ninetieth question goes at once", async () => {
  const cache = inject(UserCacheService);
  for (const id of range(90)) void cache.getUser(id);
  // Lets pending work run without any time passing, so the three requests of 30 can't come from
  // the one-second wait.
  await vi.advanceTimersByTimeAsync(0);
  expect(requested).toHaveLength(3);
});

test("somebody who cannot be loaded is named as such, and asked for again next time", async () => {
  const cache = inject(UserCacheService);
  const first = cache.getUser("gone");
  expect(cache.getCachedUser("gone").smallProfile.userDisplayName).toBe("loading…");
  await vi.advanceTimersByTimeAsync(1000);
  expect((await first).smallProfile.userDisplayName).toBe("Error loading user");

  // The failure must not be remembered as an answer: the same id now leads to a new request.
  backEnd.set("gone", makeUser("gone"));
  const second = cache.getUser("gone");
  await vi.advanceTimersByTimeAsync(1000);
  expect((await second).smallProfile.userDisplayName).toBe("Müller, Anna");
});

test("whoever is no person is not shown as loading", () => {
  const cache = inject(UserCacheService);
  expect(cache.getCachedUser("appbot").smallProfile.userDisplayName).toBe("");
  // The same id as a text and as a number, which must be treated alike.
  for (const id of ["-2", -2 as never]) {
    expect(cache.getCachedUser(id).smallProfile.isGatewayUser).toBe(true);
  }
});

test("an answer that an earlier sign-in waits for keeps nobody waiting in the next one", async () => {
  backEnd.set("u1", makeUser("u1"));
  const cache = inject(UserCacheService);
  let fail = (_: Error) => {};
  // Hands the reject function out to the test, which can then let the request fail after the cache
  // has been cleared.
  data.loadUsers.mockImplementationOnce(() => new Promise((_, reject) => (fail = reject)));
  const former = cache.getUser("u1");
  await vi.advanceTimersByTimeAsync(1000);

  await cache.clearCache();
  // Asks for the same id while the former request is still open. Its failure may settle the former
  // question but not this one, which has its own answer a second later.
  const present = cache.getUser("u1");
  fail(new Error("Signed out meanwhile"));
  expect((await former).smallProfile.userDisplayName).toBe("Error loading user");
  await vi.advanceTimersByTimeAsync(1000);
  expect((await present).smallProfile.userDisplayName).toBe("Müller, Anna");
});

test("the end of an earlier sign-in's load does not have the next person loaded twice", async () => {
  const cache = inject(UserCacheService);
  let fail = (_: Error) => {};
  // Calls from earlier tests would otherwise count towards the two expected below.
  data.loadCurrentUser.mockClear();
  data.loadCurrentUser.mockReturnValueOnce(new Promise((_, reject) => (fail = reject)));
  // Never settles, so this load is still under way when the test ends.
  data.loadCurrentUser.mockReturnValueOnce(new Promise(() => {}));
  const former = cache.getCurrentUser();
  void cache.clearCache();
  fail(new Error("Signed out meanwhile"));
  await expect(former).rejects.toThrow();
  void cache.getCurrentUser();
  // One load for each sign-in. A third would mean that the end of the former load had made the
  // cache forget the one under way.
  expect(data.loadCurrentUser).toHaveBeenCalledTimes(2);
});

test("a change reaches everybody who shows the person, and is announced once", async () => {
  const updated = vi.fn();
  appEvents.on("user:updated", updated);
  const cache = inject(UserCacheService);
  const shown = cache.take(makeUser("u1"));
  cache.take(makeUser("u1"));
  await vi.advanceTimersByTimeAsync(0);
  // Taking an equal record a second time is no change, so nothing is announced.
  expect(updated).not.toHaveBeenCalled();

  // Two changes without a pause between them: the wrapper ends up with the last, and listeners
  // hear of both in one event.
  cache.take(makeUser("u1", { lastname: "Meier", blockedByMe: true }));
  cache.take(makeUser("u1", { state: "DELETED" }));
  await vi.advanceTimersByTimeAsync(0);
  expect(shown.smallProfile.userDisplayName).toBe("Deleted user");
  expect(updated).toHaveBeenCalledTimes(1);
});

test("at the start the stored people are there at once, and refreshed by the age of the cache", async () => {
  inject(UserCacheService).take(makeUser("u1"));
  cachedMap<true>("metUsers").items.u1 = true;
  // Older than the 1.3 expected at the end, which is what has the stored people loaded again at
  // the start.
  liveData.currentUserCacheVersion = "1.2";
  backEnd.set("u1", makeUser("u1", { lastname: "Meier", lastModified: 2 }));
  const shown = await inject(UserCacheService).getUser("u1");

  appEvents.emit("vl-startup-completed");
  // Right after the event the stored name is still there; the newer record reaches the same
  // wrapper once the request has been answered.
  expect(shown.user.lastname).toBe("Müller");
  await vi.advanceTimersByTimeAsync(0);
  expect(shown.user.lastname).toBe("Meier");
  expect(liveData.currentUserCacheVersion).toBe("1.3");
});

test("a minute after the start, those are let go whom no list has and the app has not met", async () => {
  const cache = inject(UserCacheService);
  for (const id of ["me", "met", "listed", "shown", "gone"]) cache.take(makeUser(id));
  backEnd.set("met", makeUser("met"));
  // Loading the person on purpose counts as having met them, whereas take alone does not, as
  // "gone" shows.
  await cache.refreshUser("met");
  liveData.userDirectory = { userIds: ["listed"], fullCount: 1 };

  appEvents.emit("vl-startup-completed");
  expect(cache.isUserInCache("gone")).toBe(true);
  // Asking for the wrapper after the start keeps this person, while the mere look by isUserInCache
  // above does not save "gone".
  cache.getCachedUser("shown");
  await vi.advanceTimersByTimeAsync(60_000);
  expect(Object.keys(cache.plainUsers)).toEqual(["me", "met", "listed", "shown"]);
});

test("a 403 has the account looked at, and whoever is deactivated hears so", async () => {
  const sayWhySignedOut = vi.spyOn(inject(ServerErrorService), "sayWhySignedOut");
  backEnd.set("me", makeUser("me", { enabled: false }));
  // Creates the cache before the event is emitted, as it has to be listening by then.
  inject(UserCacheService);
  const refusal = new RequestFailure(403, undefined, {}, { method: "GET", url: "list" });
  appEvents.emit("error:forbidden", refusal);
  await vi.advanceTimersByTimeAsync(0);
  expect(inject(UserService).signOut).toHaveBeenCalled();
  expect(sayWhySignedOut).toHaveBeenCalledExactlyOnceWith("account_off");
});

test("a list that names the signed-in person takes no settings away", () => {
  const cache = inject(UserCacheService);
  const accessibility = { showTextToSpeechForRichContent: false };
  const me = cache.take(makeUser("me", { frontendProperties: { accessibility } as never }));
  // This record has no frontendProperties, as in a list; those already known must survive while
  // the new name is taken over.
  cache.take(makeUser("me", { lastname: "Meier" }));
  expect(me.user).toMatchObject({ lastname: "Meier", frontendProperties: { accessibility } });
});

test("a change that is saved while the record is loading stays", async () => {
  const cache = inject(UserCacheService);
  const me = cache.take(makeUser("me"));
  // Plays a race: the old record is read, the change is saved and noted, and only then does the
  // old record arrive. The back end has the new name as well, so loading once more would also
  // satisfy the test.
  data.loadCurrentUser.mockImplementationOnce(async () => {
    const asItWas = backEnd.get("me")!;
    backEnd.set("me", makeUser("me", { lastname: "Meier" }));
    cache.noteChange("me", { lastname: "Meier" });
    return asItWas;
  });
  await cache.getCurrentUser(true);
  expect(me.user.lastname).toBe("Meier");
});

// A 404 has the person dropped from the cache and marked as deleted on the wrapper already handed
// out. The other failure says nothing about the person, so the known wrapper is the answer.
test.each([
  { status: 404, outcome: "rejects", isKept: false },
  { status: 0, outcome: "answers what is known", isKept: true },
])("a refresh that fails with $status $outcome", async ({ status, isKept }) => {
  const cache = inject(UserCacheService);
  const known = cache.take(makeUser("u1"));
  const failure = new RequestFailure(status, undefined, {}, { method: "GET", url: "u1" });
  data.loadUser.mockRejectedValueOnce(failure);

  const answer = await cache.refreshUser("u1").catch(() => "rejected");
  expect(answer).toBe(isKept ? known : "rejected");
  expect(cache.isUserInCache("u1")).toBe(isKept);
  expect(known.smallProfile.deleted).toBe(!isKept);
});

test("an account that is no longer in use signs out", async () => {
  backEnd.set("me", makeUser("me", { enabled: false }));
  await expect(inject(UserCacheService).getCurrentUser()).rejects.toThrow();
  expect(inject(UserService).signOut).toHaveBeenCalled();
});

// The inner brackets hold the arguments of a run, so the three answers are an empty text, null and
// an empty list. None of them is a record, and none may be read as a disabled or deleted account.
test.each([[""], [null], [[]]])(
  "an answer of %j ends no sign-in, and hides nobody",
  async (answer) => {
    const cache = inject(UserCacheService);
    const known = cache.take(makeUser("u1"));
    data.loadCurrentUser.mockResolvedValueOnce(answer as never);
    data.loadUser.mockResolvedValueOnce(answer as never);
    await expect(cache.getCurrentUser(true)).rejects.toThrow();
    expect(await cache.refreshUser("u1")).toBe(known);
    expect(inject(UserService).signOut).not.toHaveBeenCalled();
    // No entry may have been made from the unusable answer either.
    expect(Object.keys(cache.plainUsers)).toEqual(["u1"]);
  },
);

test("people become absent as time passes", async () => {
  const day = { from: { hour: 8, minute: 0 }, until: { hour: 17, minute: 0 } };
  const cache = inject(UserCacheService);
  const { smallProfile } = cache.take(
    makeUser("u1", { presence: { schedule: { wednesday: day, thursday: day } } }),
  );
  await vi.advanceTimersByTimeAsync(7 * 3_600_000);
  // It is 17:00 sharp, but a change is looked at two seconds after it is due, so the flag still
  // stands.
  expect(smallProfile.isUserAbsent).toBe(false);
  // The next round, ten seconds on, is past that margin. The absence then lasts until Thursday's
  // hours begin at 8:00.
  await vi.advanceTimersByTimeAsync(10_000);
  expect(smallProfile.isUserAbsent).toBe(true);
  expect(new Date(smallProfile.userAbsentAsISOString!)).toEqual(new Date("2026-12-24T08:00:00"));
});

test("a pause that has ended while the app was closed is over, also without a connection", async () => {
  const presence = { pause: { until: new Date("2026-12-23T10:30:00").toISOString() } };
  const cache = inject(UserCacheService);
  const people = [
    cache.take(makeUser("me", { presence })),
    cache.take(makeUser("u1", { presence })),
  ];
  cachedMap<true>("metUsers").items.u1 = true;
  expect(people.map(({ smallProfile }) => smallProfile.isUserAbsent)).toEqual([true, true]);

  // Passes the end of the pause at 10:30 without running timers, as if the app had been closed;
  // with the own record failing to load, the stored ones have to be judged anew.
  vi.setSystemTime(new Date("2026-12-23T11:00:00"));
  data.loadCurrentUser.mockRejectedValueOnce(new Error("offline"));
  appEvents.emit("vl-startup-completed");
  await cache.getUser("u1");
  expect(people.map(({ smallProfile }) => smallProfile.isUserAbsent)).toEqual([false, false]);
});

test("whoever comes back after a while finds the own record as it is now", async () => {
  const listeners: (() => void)[] = [];
  const end = () => () => {};
  provide(VlUpdateService, {
    onStartup: end,
    onInterval: end,
    // Keeps the callbacks, so the test can play a return to the app whenever it likes.
    onResumeOrOnline: (callback) => {
      listeners.push(() => callback("Resume"));
      return () => {};
    },
  });
  const cache = inject(UserCacheService);
  await cache.getCurrentUser(true);
  backEnd.set("me", makeUser("me", { firstname: "Anne", lastModified: 2 }));
  // Half a minute away is too short for a new load, so the old name stays; after a further day the
  // record is loaded again.
  for (const [away, name] of [[30_000, "Anna"] as const, [86_400_000, "Anne"] as const]) {
    await vi.advanceTimersByTimeAsync(away);
    for (const comeBack of listeners) comeBack();
    await vi.advanceTimersByTimeAsync(0);
    expect(cache.currentUser?.user.firstname).toBe(name);
  }
});
