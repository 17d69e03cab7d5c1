/*
 * Signs people in with tokens made here and checks what the service remembers, tells and stores
 * when a sign-in is renewed, ends, or is replaced in another window. That other window is played
 * by writing to the local storage directly, and a storage event is dispatched only where this
 * window is meant to hear of it. Drafts and files go in through stored entries, are put aside at
 * the sign-out, and should come back only to the same person at the same company.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { appRouter } from "@/base/router/app-router";
import { liveData, storedEntry } from "@/base/storage/stored-entry";
import { BASE_CONFIG } from "@/config";
import { inject } from "@/registry";
import { onSignOut } from "./sign-out";
import type { TokenUserClaims } from "./token-claims";
import { UserService } from "./user.service";

let heard: string[];

beforeEach(() => {
  heard = [];
  onSignOut(() => heard.push("sign-out"));
  appEvents.on("usertoken:channels-have-changed", () => heard.push("channels"));
  appEvents.on("usertoken:links-have-changed", () => heard.push("links"));
});

/**
 * The claims are JSON within JSON, because `readClaims` parses the payload and then its `user`
 * once more. It reads only the middle part, so the other two can be any text.
 */
function token(claims: TokenUserClaims): string {
  return `head.${btoa(JSON.stringify({ user: JSON.stringify(claims) }))}.signature`;
}

test("a renewed token changes rights, never the person, and tells what has changed", () => {
  const user = inject(UserService);
  user.signIn(token({ id: "u1", roles: [], permissions: ["CO#1", "CV#2", "GA#7"] }));
  // The same rights in another order are no change, and the links were empty before, so their
  // first right is not told either.
  user.store(token({ id: "u1", roles: [], permissions: ["GA#7", "CV#2", "CO#1", "LV#5"] }));
  expect(heard).toEqual([]);

  // CV#2 is gone from the channels and LV#5 from the links, so each family is told once. GA#7
  // belongs to no family and goes silently. The id u2 is ignored, since the person is set only
  // while there is none.
  user.store(token({ id: "u2", roles: ["ADMIN"], permissions: ["CO#1"] }));
  expect(heard).toEqual(["channels", "links"]);
  expect([user.getUserId(), user.hasRoleAdmin()]).toEqual(["u1", true]);
  expect([user.isChannelOwner("1"), user.isGroupAuthor("7")]).toEqual([true, false]);
});

test("a token that another window has renewed is taken over, and not stored once more", () => {
  const user = inject(UserService);
  user.signIn(token({ id: "u1" }));
  const renewed = token({ id: "u1", roles: ["ADMIN"] });
  const store = vi.spyOn(Storage.prototype, "setItem");
  const newValue = JSON.stringify(renewed);
  // A browser sends this event only to the windows that did not write, so it is dispatched by
  // hand.
  dispatchEvent(new StorageEvent("storage", { key: "vl-auth_token", newValue }));
  expect([user.getToken(), user.hasRoleAdmin()]).toEqual([renewed, true]);
  expect(store).not.toHaveBeenCalled();
});

test("a stored token that cannot be read leaves the app signed out, and usable", async () => {
  const opened = vi.spyOn(appRouter, "push").mockResolvedValue(undefined);
  liveData.auth_token = "spoilt";
  // The token was stored before the service is made, as after a reload. The constructor fails to
  // read it, which ends the sign-in and leads to the start screen.
  const user = inject(UserService);
  await vi.waitFor(() => expect(opened).toHaveBeenCalledWith("/"));

  expect(heard).toEqual(["sign-out"]);
  expect(user.signedIn()).toBe(false);
  user.signIn(token({ id: "u1" }));
  expect(user.getUserId()).toBe("u1");
});

/** As another window stores it; without a token, the sign-in has ended there. */
function storeElsewhere(token?: string): void {
  if (token) localStorage.setItem("vl-auth_token", JSON.stringify(token));
  else localStorage.removeItem("vl-auth_token");
  // A second ahead, so that it is later than whatever this window has just stored.
  localStorage.setItem("vlTime-signInId", String(Date.now() + 1000));
}

/**
 * Puts aside work of u1 at harbour as another window would; `null` says that it was dropped there.
 */
function leaveElsewhere(written: object | null): void {
  localStorage.setItem("vl-leftBehind", JSON.stringify({ "harbour/u1": written }));
  localStorage.setItem("vlTime-leftBehind", String(Date.now() + 1000));
}

const signsOut = (user: UserService) => user.signOut();
const comesBack = () => dispatchEvent(Object.assign(new Event("pageshow"), { persisted: true }));
const renewsLate = (user: UserService) => user.store(token({ id: "u1", roles: ["x"] }));

test.each([
  { what: "signing out after the next person has come", next: "u2", act: signsOut },
  { what: "a late answer after the next person has come", next: "u2", act: renewsLate },
  { what: "signing out after the same person has come back", next: "u1", act: signsOut },
  { what: "a late answer after the sign-out", next: undefined, act: renewsLate },
  { what: "the browser's Back after the sign-out", next: undefined, act: comesBack },
])("a window whose sign-in has ended elsewhere changes nothing: $what", async ({ next, act }) => {
  const reloaded = vi.spyOn(location, "reload").mockReturnValue();
  const user = inject(UserService);
  user.signIn(token({ id: "u1" }));
  // No event follows: this window has to find out by itself, when it next acts, that its sign-in
  // is over.
  storeElsewhere(next && token({ id: next }));
  const stored = localStorage.getItem("vl-auth_token");
  liveData.currentCacheVersion = "of the next one";

  // `signOut` gets as far as `endSignIn`, `store` stops before it writes, and `pageshow` asks for
  // itself. All of them end in `beginAnew`, which tells of the sign-out and reloads without
  // touching the token.
  await act(user);
  expect(localStorage.getItem("vl-auth_token")).toBe(stored);
  expect(liveData.currentCacheVersion).toBe("of the next one");
  await vi.waitFor(() => expect(reloaded).toHaveBeenCalled());
  expect(heard).toContain("sign-out");
});

test("what somebody had written when his sign-in ended waits for him alone, whoever comes first", async () => {
  const user = inject(UserService);
  const draft = { g1: { messageContent: "The ferry leaves at nine" } };
  const signIn = (id: string, company = "harbour") => {
    BASE_CONFIG.settings.serverTenantKey = company;
    user.signIn(token({ id }));
    return liveData.newMessage;
  };
  signIn("u1");
  storedEntry("newMessage").value = draft;
  await user.signOut();
  expect(liveData.newMessage).toBeUndefined();
  expect(signIn("u2")).toBeUndefined();
  await user.signOut();
  // The same id at another company is somebody else, so the draft stays where it is.
  expect(signIn("u1", "quarry")).toBeUndefined();
  await user.signOut();
  expect(signIn("u1")).toEqual(draft);

  // The draft is in use again by now. Dropped, it must not wait for the next sign-in either.
  await user.signOut({ dropsWritten: true });
  expect(signIn("u1")).toBeUndefined();
});

test("a file that waits for its owner stays one, also when others leave something", async () => {
  const user = inject(UserService);
  for (const id of ["u1", "u2"]) {
    user.signIn(token({ id }));
    // JSON would turn a file into an empty object, so what u1 has left must not pass through it
    // when u2 leaves something beside it.
    storedEntry("unsavedMessages").value = { m1: new File([id], "plan.pdf") };
    await user.signOut();
  }
  user.signIn(token({ id: "u1" }));
  expect(liveData.unsavedMessages).toEqual({ m1: expect.any(File) });
});

test("whoever is back at once finds also what another window has added, and could not tell any more", async () => {
  BASE_CONFIG.settings.serverTenantKey = "harbour";
  const user = inject(UserService);
  user.signIn(token({ id: "u1" }));
  storedEntry("newMessage").value = { a: "The" };
  const unsavedMessages = { m1: new File(["x"], "plan.pdf") };
  storedEntry("unsavedMessages").value = unsavedMessages;
  await user.signOut();
  // As JSON this holds the longer text, but only an empty object for the file. The text has to
  // come from here, and the file from what this window still has.
  leaveElsewhere({ newMessage: { a: "The ferry" }, unsavedMessages });
  user.signIn(token({ id: "u1" }));
  expect(liveData.newMessage).toEqual({ a: "The ferry" });
  expect(liveData.unsavedMessages).toEqual({ m1: expect.any(File) });
});

test("what the version before has kept is there for its owner, also when somebody else comes first", async () => {
  const draft = { g1: { messageContent: "The ferry leaves at nine" } };
  // This shape names one person and no company, unlike the entries under `harbour/u1`.
  liveData.leftBehind = { userId: "u1", entries: { newMessage: draft } };
  const user = inject(UserService);
  user.signIn(token({ id: "u2" }));
  expect(liveData.newMessage).toBeUndefined();
  await user.signOut();
  user.signIn(token({ id: "u1" }));
  expect(liveData.newMessage).toEqual(draft);
});

test.each([
  {
    what: "keeps what was typed last",
    theirs: { newMessage: { a: "The" } },
    left: { newMessage: { a: "The ferry", b: "At nine" } },
  },
  { what: "drops what the person has dropped there", theirs: null, left: null },
])("a window whose sign-in ends elsewhere $what", async ({ theirs, left }) => {
  const reloaded = vi.spyOn(location, "reload").mockReturnValue();
  BASE_CONFIG.settings.serverTenantKey = "harbour";
  inject(UserService).signIn(token({ id: "u1" }));
  storedEntry("newMessage").value = { a: "The ferry", b: "At nine" };
  // Stored before the event, because this window adds its own part to what it finds: "The" gives
  // way to "The ferry" and `b` joins it, while `null` stays `null`.
  leaveElsewhere(theirs);
  storeElsewhere();
  // An event without a value means that the token was removed. This window still has its own in
  // memory, so it saves what was written and then reloads.
  dispatchEvent(new StorageEvent("storage", { key: "vl-auth_token", newValue: null }));
  expect(JSON.parse(localStorage.getItem("vl-leftBehind")!)).toEqual({ "harbour/u1": left });
  await vi.waitFor(() => expect(reloaded).toHaveBeenCalled());
});
