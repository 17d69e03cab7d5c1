/*
 * Checks which failures the service deals with itself, what it says of them, and what it leaves to
 * the caller. Messages go to mocks instead of popups, so the tests count and compare calls.
 * Failures come in by handleError, by a rejected promise given to told, or by the event for a
 * refused request.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { appEvents } from "@/base/events/app-events";
import type { TextKey } from "@/base/language/texts";
import { BaseUrl } from "@/base/requests/base-url";
import { RequestFailure } from "@/base/requests/http-client";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { inject, provide } from "@/registry";
import { NotificationFactory } from "./notification.factory";
import { ServerErrorService } from "./server-error.service";

const error = vi.fn<NotificationFactory["error"]>();
let isOnline: boolean;

beforeEach(() => {
  isOnline = true;
  error.mockReset().mockResolvedValue();
  // Being offline is counted by the same mock as other errors, so one count covers both.
  provide(NotificationFactory, { error, offline: () => error("", ""), hide: () => undefined });
  provide(VlUpdateService, { isOnline: () => isOnline });
  // A 412 reads the limit of users from here even when it is handled silently.
  provide(TenantConfigurationService, {
    getTenantProperties: () => ({ appKey: "a", tenantKey: "t", maxUser: 50 }),
  });
});

function failure(status: number, data?: unknown, url = "https://a.com"): RequestFailure {
  return new RequestFailure(status, data, {}, { method: "GET", url });
}

// The column "silently" holds the answer to a silent call where it is given; otherwise "handled"
// holds for both calls. A 504 while online gives false when silent, so that the caller can log it,
// but true once the person has been told.
test.each([
  { status: 401, handled: true, says: false },
  { status: 403, handled: true, says: true },
  { status: 521, handled: true, says: false },
  { status: 412, handled: true, says: true },
  { status: 503, handled: true, says: true },
  { status: 0, offline: true, handled: true, says: true },
  { status: -1, offline: true, handled: true, says: true },
  { status: 0, handled: true, silently: false, says: true },
  { status: -1, handled: true, silently: true, says: true },
  { status: 504, handled: true, silently: false, says: true },
  { status: 500, handled: false, silently: false, says: false },
])("status $status, offline: $offline", ({ status, offline, handled, silently, says }) => {
  isOnline = !offline;
  const errors = inject(ServerErrorService);
  expect(errors.handleError(failure(status), true)).toBe(silently ?? handled);
  // The silent call comes first, so that whatever is counted further down stems from the second
  // call alone.
  expect(error).not.toHaveBeenCalled();
  expect(errors.handleError(failure(status))).toBe(handled);
  expect(error).toHaveBeenCalledTimes(says ? 1 : 0);
});

test("what is gone is told as gone", async () => {
  const gone = vi.fn(async () => undefined);
  provide(NotificationFactory, { error, gone, hide: () => undefined });
  // Words for other failures. A 404 takes those for what is gone, which are left empty here, so
  // the general message for gone things is used.
  const words: [TextKey, TextKey] = ["common.label.date", "common.label.date"];
  const saving = inject(ServerErrorService).told("saving", Promise.reject(failure(404)), words);
  // The failure is thrown on after it was told, so the caller still learns that nothing was saved.
  await expect(saving).rejects.toThrow("404");
  expect([gone.mock.calls.length, error.mock.calls.length]).toEqual([1, 0]);
});

test.each([
  { refused: "a change", method: "PUT", endsSignIn: true, says: "status_403" },
  { refused: "the own record", method: "GET", endsSignIn: true, says: "account_off" },
  { refused: "a list", method: "GET", endsSignIn: false, says: undefined },
] as const)("whom the refusal of $refused signs out hears why, then: $says", (refusal) => {
  // Creating the service is what registers its listener; an event sent before that would go
  // unheard.
  inject(ServerErrorService);
  const { method, endsSignIn, says } = refusal;
  const refused = new RequestFailure(403, undefined, {}, { method, url: "https://a.com" });
  appEvents.emit("error:forbidden", Object.assign(refused, { endsSignIn }));
  // The reason has to wait for the sign-out, so that it shows on the screen that comes then.
  expect(error).not.toHaveBeenCalled();
  // The second sign-out must stay silent: the listener removes itself before it speaks, so an old
  // reason is not repeated.
  for (let times = 0; times < 2; times++) appEvents.emit("user:signout");
  const words = [expect.stringContaining(says ?? ""), expect.stringContaining(says ?? "")];
  expect(error.mock.calls).toEqual(says ? [words] : []);
});

test("whoever wants something of a module that is off hears that, and nothing else", async () => {
  const answer = Promise.reject(failure(410, undefined, `${BaseUrl.task}task`));
  // No words are passed, yet no unexpected error follows, because leaving the module already
  // counts as handled.
  await expect(inject(ServerErrorService).told("Error saving", answer)).rejects.toThrow("410");
  expect(error.mock.calls).toEqual([
    [expect.stringContaining("body.module_off"), expect.stringContaining("title.module_off")],
  ]);
});

test("the reasons of the back end are read where there are any", () => {
  const errors = inject(ServerErrorService);
  const weak = failure(409, { status: { details: { password: "TOO_WEAK", minutes: 0 } } });
  expect(errors.isViolated(weak, "password", "TOO_WEAK")).toBe(true);
  expect(errors.isViolated(weak, "password", "TOO_COMMON")).toBe(false);
  // An empty value such as 0 is never taken as a reason, even where it equals the one asked for.
  expect(errors.isViolated(weak, "minutes", 0)).toBe(false);
  // Bodies without the nested details must give nothing rather than throw.
  for (const body of [undefined, null, "", {}, { status: null }]) {
    expect(errors.getDetailValue(failure(409, body), "password")).toBeFalsy();
  }
  // What is no failed request is left to the caller, who has to report it.
  expect(errors.handleError(new TypeError())).toBe(false);
});
