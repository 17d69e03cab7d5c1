/*
 * Drives the sign-in controller with typed input and stubbed services, and checks what is sent,
 * what is remembered and which message a failure leaves. The stubs read `signIn`, `isOnline` and
 * `isSignedIn` when they are called, so a test can replace an answer after the stubs have been
 * registered. Fields, form and phone number handling are not stubbed, so formatting and blocking
 * are tested along with the controller.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { type Answer, RequestFailure } from "@/base/requests/http-client";
import { UserService } from "@/base/session/user.service";
import { VlLocalSettings } from "@/base/storage/vl-local-settings";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { VlPhoneNumberService } from "@/common/contact/vl-phone-number.service";
import { AuthDataService, type SignInData } from "@/common/sign-in/auth-data.service";
import { inject, provide } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { SignInController } from "./signin.controller";

const PASSWORD = "welcome-2026";

let isSignedIn: boolean;
let isOnline: boolean;
let signIn: (data: SignInData) => Promise<Answer>;
const sent = vi.fn();
const navigateToHome = vi.fn();
const error = vi.fn(async (_body: unknown, _title: unknown) => undefined);
const unexpectedError = vi.fn(async () => undefined);

beforeEach(async () => {
  // Clearing forgets the recorded calls but keeps the implementations given to `vi.fn`, so `error`
  // and `unexpectedError` still return promises.
  vi.clearAllMocks();
  vi.spyOn(navigator, "language", "get").mockReturnValue("de-DE");
  isSignedIn = false;
  isOnline = true;
  signIn = async () => {
    // The controller asks for the session once the answer is there. Without this flag a success
    // would look like an answer that lacks its token.
    isSignedIn = true;
    return {} as Answer;
  };
  provide(AuthDataService, {
    signIn: (data) => {
      sent(data);
      return signIn(data);
    },
  });
  provide(UserService, { signedIn: () => isSignedIn });
  provide(NavigationService, { navigateToHome });
  // Being offline ends up in `error` too, so its title lands in the same list of calls and is
  // counted with the others.
  const offline = () => error("", "title.offline");
  provide(NotificationFactory, { error, offline, unexpectedError });
  provide(VlUpdateService, {
    isOnline: () => isOnline,
    afterStartup: vi.fn(),
    onInterval: vi.fn(),
    onResumeOrOnline: vi.fn(),
  });
  // Awaited here because `open` types and leaves the field synchronously and cannot wait for
  // anything to load.
  await inject(VlPhoneNumberService).load();
});

/**
 * Returns a dialog that is ready to send: the name field has been left, and the password has 12
 * characters where the rule asks for 8.
 */
function open(name: string): SignInController {
  const dialog = new SignInController({}, vi.fn());
  dialog.useremailOrPhoneNumber.type(name);
  dialog.useremailOrPhoneNumber.leave();
  dialog.password.type(PASSWORD);
  return dialog;
}

test.each([
  {
    typed: "0170 1234567",
    shown: "+49 170 1234567",
    name: { mobilePhoneNumber: "+491701234567" },
  },
  {
    typed: "ada@corvane.example",
    shown: "ada@corvane.example",
    name: { username: "ada@corvane.example" },
  },
])("$typed is sent as $name and remembered as $shown", async ({ typed, shown, name }) => {
  const dialog = open(typed);
  expect(dialog.useremailOrPhoneNumber.typed).toBe(shown);
  await dialog.signInWithEmail();

  expect(sent.mock.calls).toEqual([[{ ...name, password: PASSWORD, rememberMe: true }]]);
  // The remembered name keeps its spaces, "+49 170 1234567", while the one that was sent has none,
  // "+491701234567".
  expect(inject(VlLocalSettings).getLastUsedUseremail()).toBe(shown);
  expect(navigateToHome).toHaveBeenCalled();
});

test("what is known to be wrong is not sent", async () => {
  const dialog = open("ada@corvane");
  expect(dialog.form.isBlocked).toBe(true);
  await dialog.signInWithEmail();
  expect(sent).not.toHaveBeenCalled();

  // Correcting the name is enough to unblock the form; the field need not be left first.
  dialog.useremailOrPhoneNumber.type("ada@corvane.example");
  expect(dialog.form.isBlocked).toBe(false);
});

const locked = { status: { details: { lockedInMinutes: 15 } } };
const noSuchTenant = { message: "message: [VELUND_API_3100] Unsupported context: nowhere" };

// A row names the expected `refusal`, the expected `title`, or neither. Neither means that the
// unexpected error is shown instead, as for 500 and for a 200 without a session.
test.each([
  { answer: "wrong name or password", status: 401, refusal: { reason: "incorrect" } },
  { answer: "locked", status: 403, data: locked, refusal: { reason: "locked", minutes: 15 } },
  { answer: "locked, for no one knows how long", status: 403, refusal: { reason: "locked" } },
  { answer: "no such company", status: 403, data: noSuchTenant, title: "Tenant doesn't exist" },
  { answer: "nothing in time", status: -1, title: /title.service_offline$/ },
  { answer: "nothing at all", status: 0, title: /title.service_offline$/ },
  { answer: "nothing, offline", status: 0, offline: true, title: /title.offline$/ },
  { answer: "not available", status: 503, title: /title.status_503$/ },
  { answer: "a fault of its own", status: 500 },
  { answer: "success, without a token", status: 200 },
])("$answer: one message, and what was typed stays", async (failure) => {
  const { status, data, refusal, title, offline } = failure;
  isOnline = !offline;
  signIn = async () => {
    // Resolves without setting `isSignedIn`, unlike the default answer.
    if (status === 200) return {} as Answer;
    throw new RequestFailure(status, data, {}, { method: "POST", url: "/login" });
  };
  const dialog = open("ada@corvane.example");
  await dialog.signInWithEmail();

  // `toEqual` ignores undefined properties, so a lock without a known duration, whose `minutes` is
  // undefined, matches `{ reason: "locked" }`.
  expect(dialog.refusal).toEqual(refusal);
  // Compares the whole list of titles, so a second message would fail as much as a missing one.
  expect(error.mock.calls.map(([, title]) => title)).toEqual(
    title ? [expect.stringMatching(title)] : [],
  );
  expect(unexpectedError).toHaveBeenCalledTimes(refusal || title ? 0 : 1);
  expect(dialog).toMatchObject({ form: { isSending: false }, password: { value: PASSWORD } });
  expect(navigateToHome).not.toHaveBeenCalled();

  // Another name makes the refusal void, as it concerned the one sent before.
  dialog.useremailOrPhoneNumber.type("adam@corvane.example");
  dialog.useremailOrPhoneNumber.leave();
  expect(dialog.refusal).toBeUndefined();
});
