/*
 * Checks the path of an account change from the question to the shown outcome, with stubs for
 * popups, notifications, session and back end. The stubs write what happens into `done`, so one
 * comparison proves both the steps and their order. Tests steer them through `isConfirmed` and
 * `failure`, which are read when a stub is called and can therefore change in the middle of a
 * test. The user cache is not stubbed, so the assertions read its real records.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { RequestFailure } from "@/base/requests/http-client";
import { UserService } from "@/base/session/user.service";
import { BASE_CONFIG } from "@/config";
import { inject, provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { AccountChangesService } from "./account-changes.service";
import type { User } from "./user";
import { UserCacheService } from "./user-cache.service";
import { UserDataService } from "./user-data.service";

/**
 * The `satisfies` clause ties each name to a member of the service and each outcome to fields of a
 * user, so a renamed method fails to compile here.
 */
const CHANGES = [
  ["activateUser", { enabled: true }],
  ["deactivateUser", { enabled: false }],
  ["deleteUser", { state: "DELETED" }],
  ["addRoleAppAdmin", { admin: true }],
  ["removeRoleAppAdmin", { admin: false }],
  ["addRoleAppSuperior", { superior: true }],
  ["removeRoleAppSuperior", { superior: false }],
  ["blockUser", { blockedByMe: true }],
  ["unblockUser", { blockedByMe: false }],
] as const satisfies [keyof AccountChangesService, Partial<User>][];
const NAMES = CHANGES.map(([name]) => name);

let isConfirmed: boolean;
let failure: RequestFailure | undefined;
/** What has happened, in order. */
let done: string[];

/** A back end that is slow to show a change: its outcome must not wait for that. */
const loadUser = vi.fn(() => new Promise<User>(() => {}));

beforeEach(() => {
  vi.useFakeTimers();
  isConfirmed = true;
  failure = undefined;
  // Drops a one-time answer that a test has queued and not used up, which would otherwise reach
  // the next test.
  loadUser.mockReset();
  done = [];
  loadUser.mockClear();
  // Gives back a function: the entry is written when that is called, not while the stubs are set
  // up.
  const note = (what: string) => async () => void done.push(what);
  const ask = () => {
    done.push("asked");
    return Promise.resolve(isConfirmed) as ReturnType<VlPopupService["confirm"]>;
  };
  provide(VlPopupService, {
    confirm: ask,
    confirmDelete: ask,
    alert: () => note("told")() as unknown as ReturnType<VlPopupService["alert"]>,
  });
  provide(NotificationFactory, {
    showWithSpinner: vi.fn(),
    hide: vi.fn(),
    success: note("success"),
    unexpectedError: note("error"),
  });
  provide(UserService, {
    getUserId: () => "me",
    signedIn: () => true,
    signOut: note("signed out"),
  });
  // A set failure rejects before anything is written, so a refused request leaves no "sent" in
  // `done`.
  const send = async () => {
    if (failure) throw failure;
    done.push("sent");
  };
  const calls = [...NAMES, "lockMe"].map((name) => [name, send]);
  provide(UserDataService, { ...Object.fromEntries(calls), loadUser });
});

/**
 * change() awaits the person before it asks, and loadUser stays pending here, so the record has to
 * be in the cache first.
 */
function know(id: string, changes: Partial<User> = {}) {
  const user = { id, state: "CONFIRMED", lastname: "Meier", ...changes };
  return inject(UserCacheService).take(user as User);
}
const refusal = (status: number) =>
  new RequestFailure(status, undefined, {}, { method: "PUT", url: "u1" });

test.each(CHANGES)("%s asks, and shows the outcome at once", async (name, outcome) => {
  const shown = know("u1");
  expect(await inject(AccountChangesService)[name]("u1")).toBe(true);
  expect(done).toEqual(["asked", "sent", "success"]);
  expect(shown.user).toMatchObject(outcome);
});

test.each(NAMES)("%s changes nothing when it is declined or fails", async (name) => {
  const { user } = know("u1");
  const before = { ...user };
  isConfirmed = false;
  expect(await inject(AccountChangesService)[name]("u1")).toBe(false);
  isConfirmed = true;
  failure = refusal(500);
  expect(await inject(AccountChangesService)[name]("u1")).toBe(false);
  // Declined first, then confirmed but answered with 500: hence two questions, one error and no
  // "sent".
  expect(done).toEqual(["asked", "asked", "error"]);
  expect(user).toEqual(before);
});

test("after a change that failed, the account is looked at again", async () => {
  know("u1");
  failure = refusal(409);
  await inject(AccountChangesService).activateUser("u1");
  expect(loadUser).toHaveBeenCalledExactlyOnceWith("u1");
});

test("a deleted person is named as such, and others hear of it once", async () => {
  const heard = vi.fn();
  appEvents.on("user:deleted", heard);
  const users = inject(UserCacheService);
  know("u1");
  // The back end does not know the person any more.
  loadUser.mockRejectedValueOnce(refusal(404));
  await inject(AccountChangesService).deleteUser("u1");
  // Lets pending promises and due timers run, so that a second event would have arrived before the
  // count.
  await vi.advanceTimersByTimeAsync(0);
  expect(users.getCachedUser("u1").smallProfile.deleted).toBe(true);
  expect(heard.mock.calls).toEqual([[{ userId: "u1" }]]);
});

test.each([undefined, 401])("one's own account ends with a sign-out (%s)", async (status) => {
  know("me");
  if (status) failure = refusal(status);
  expect(await inject(AccountChangesService).deactivateUser("me")).toBe(true);
  // Without a status `done` is asked, sent, signed out, success. With 401 "sent" is missing, so
  // just the common end is compared.
  expect(done.slice(-2)).toEqual(["signed out", "success"]);
});

test("the account with which the app stores review the app stays", async () => {
  know("u1", { username: BASE_CONFIG.settings.appReviewUserName });
  expect(await inject(AccountChangesService).deactivateUser("u1")).toBe(false);
  expect(await inject(AccountChangesService).deleteUser("u1")).toBe(false);
  // There is no "asked" here, because the refusal comes before the question.
  expect(done).toEqual(["told", "told"]);
});
