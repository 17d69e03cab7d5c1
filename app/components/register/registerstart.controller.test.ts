/*
 * Drives RegisterstartController through its fields and submit methods, while the registry hands
 * out mocks for the HTTP client, tenant properties, notifications and modal service. Each test
 * sets the answers of `post` and `put`, opens a dialog and then looks at the request bodies, the
 * stage, the refusal, the message titles and the dialogs that were opened. Answers and tenant
 * properties start afresh before each test. Changes to the tenant have to come before `open()`,
 * because the controller reads the properties while it is constructed.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { BaseUrl } from "@/base/requests/base-url";
import { HttpClient, RequestFailure } from "@/base/requests/http-client";
import { appRouter } from "@/base/router/app-router";
import { VlLocalSettings } from "@/base/storage/vl-local-settings";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { CustomFieldConfig, TenantProperties } from "@/base/tenant/tenant-properties";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { VlPhoneNumberService } from "@/common/contact/vl-phone-number.service";
import type { RegistrationRecord } from "@/common/registration/registration-data.service";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject, provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { type RegisterParameters, RegisterstartController } from "./registerstart.controller";

const ROOT = BaseUrl.registration;
const NOTHING_VERIFIED: RegistrationRecord = {
  id: "r1",
  username: "",
  emailExists: false,
  mobilePhoneNumberExists: false,
};
/**
 * With `emailExists` true, the controller goes straight to the profile; with NOTHING_VERIFIED it
 * asks for an address first.
 */
const VERIFIED = { ...NOTHING_VERIFIED, username: "ann@corp.example", emailExists: true };

const post = vi.fn<(url: string, body: unknown) => Promise<unknown>>();
const put = vi.fn<(url: string, body: unknown) => Promise<unknown>>();
const error = vi.fn(async (_body: unknown, _title: unknown) => undefined);
const unexpectedError = vi.fn(async () => undefined);
const opened = vi.fn();
const closed = vi.fn();
const push = vi.fn();
let tenant: Partial<TenantProperties>;

beforeEach(async () => {
  vi.clearAllMocks();
  // Pins the language, so that the result does not depend on the machine; the request bodies below
  // expect "de".
  vi.spyOn(navigator, "language", "get").mockReturnValue("de-DE");
  vi.spyOn(appRouter, "push").mockImplementation(push);
  // Clearing the mocks above forgets calls but keeps implementations. Without this reset, a
  // rejection set with `mockRejectedValue` in one test would still answer in the next.
  post.mockReset().mockResolvedValue({});
  put.mockReset();
  tenant = { registrationWithEmailAllowed: true, smsSelfRegistrationEnabled: true };
  provide(HttpClient, { post, put } as Partial<HttpClient>);
  provide(TenantConfigurationService, {
    // Reads `tenant` at the time of the call, so a test can replace or extend the variable without
    // providing the service again.
    getTenantProperties: () => ({ appKey: "a", tenantKey: "t", ...tenant }),
  });
  provide(NotificationFactory, { error, unexpectedError });
  provide(VlUpdateService, {
    isOnline: () => true,
    afterStartup: vi.fn(),
    onInterval: vi.fn(),
  });
  // Notes which dialog was asked for and with what, then resolves to null, which is not "saved". A
  // dialog that waits for the outcome therefore stays open.
  const opens = (name: string) => (parameters: unknown) => {
    opened(name, parameters);
    return Promise.resolve(null);
  };
  provide(VlModalService, {
    showRegisterFinishProfile: opens("profile"),
    showForgotpasswordFinish: opens("new password"),
  });
  await inject(VlPhoneNumberService).load();
});

/**
 * Without parameters, and with registration by email allowed, the dialog starts at the stage
 * "choice". `closed` takes the place of the callback that closes it.
 */
const open = (parameters: RegisterParameters = {}) =>
  new RegisterstartController(parameters, closed);
/**
 * The controller picks its reaction by status, so the method and URL are mere filler and the same
 * failure can serve `post` and `put`.
 */
const failure = (status: number) =>
  new RequestFailure(status, undefined, {}, { method: "POST", url: "/code" });

test("an invitation without an address asks for one, and goes on with the code sent there", async () => {
  const dialog = open({ optionalCode: "ABC123" });
  expect(dialog.stage).toBe("code");
  // Holds for the confirmation alone. The next `post`, which registers the address, gets the `{}`
  // from the set-up; the controller does not use that result.
  post.mockResolvedValueOnce(NOTHING_VERIFIED);
  await dialog.submitCode();
  // No second factor is configured, so the controller passes no entry, and the list goes out with
  // null in its one place.
  expect(post).toHaveBeenLastCalledWith(`${ROOT}confirmation/code`, {
    code: "ABC123",
    multiFactorAuth: [null],
  });
  expect(dialog).toMatchObject({ stage: "address", registration: { id: "r1" } });

  dialog.useremailOrPhoneNumber.type("ann@corp.example");
  await dialog.submitAddress();
  expect(post.mock.lastCall![0]).toBe(ROOT);
  expect(JSON.parse(JSON.stringify(post.mock.lastCall![1]))).toEqual({
    username: "ann@corp.example",
    registrationId: "r1",
    language: "de",
  });
  expect(dialog.stage).toBe("sent code");

  // The code equals the confirmed "ABC123" once the blanks are gone. It is turned down without a
  // request, so the count stays at two: the first confirmation and the address.
  dialog.registrationCode.type(" ABC123 ");
  await dialog.submitReceivedCode();
  expect(post).toHaveBeenCalledTimes(2);
  expect(error.mock.lastCall![1]).toMatch(/old_code_used$/);

  // A code other than the confirmed one does reach the server. The answer now has an address, so
  // the dialog closes and the profile opens.
  post.mockResolvedValueOnce(VERIFIED);
  dialog.registrationCode.type("XYZ789");
  await dialog.submitReceivedCode();
  expect(closed).toHaveBeenCalled();
  expect(opened).toHaveBeenCalledWith(
    "profile",
    expect.objectContaining({ registrationDetails: VERIFIED }),
  );
  // The controller does not write this setting itself; it is an effect of the code that it calls.
  expect(inject(VlLocalSettings).getLastUsedUseremail()).toBe("ann@corp.example");
});

test("a mobile number goes out in international form, where the company takes numbers", async () => {
  const dialog = open();
  dialog.useremailOrPhoneNumber.type("0170 1234567");
  await dialog.submitAddress();
  // The field shows the number with blanks, whereas the body below carries it without them.
  expect(dialog.useremailOrPhoneNumber.typed).toBe("+49 170 1234567");
  // Passing through JSON compares what would be sent as text: `registrationId` is undefined in a
  // dialog without an invitation and drops out.
  expect(JSON.parse(JSON.stringify(post.mock.calls))).toEqual([
    [ROOT, { mobilePhoneNumber: "+491701234567", language: "de" }],
  ]);
  expect(dialog.isSentToPhone).toBe(true);

  // Without `smsSelfRegistrationEnabled` the field takes email addresses only. The first dialog
  // keeps the properties with which it was opened.
  tenant = { registrationWithEmailAllowed: true, emailWhitelistRegex: "@corp\\.example$" };
  const strict = open();
  const refused = (text: string) => {
    strict.useremailOrPhoneNumber.type(text);
    strict.useremailOrPhoneNumber.check();
    return strict.useremailOrPhoneNumber.error;
  };
  // In order: a number where only addresses count, an address outside the whitelist, and one that
  // satisfies both rules.
  const texts = ["0170 1234567", "ann@other.example", "ann@corp.example"];
  expect(texts.map(refused)).toEqual(["invalid", "whitelist", undefined]);
});

/**
 * One row of the table below. What a row leaves out is expected not to happen: no refusal at the
 * field, no error title, no unexpected error, no change of route.
 */
interface Refused {
  status: number;
  stage: RegisterstartController["stage"];
  /** How the same code fares as one for a new password. */
  checkStatus?: number;
  /**
   * Configures a custom field as second factor, which gives the controller both a name to show and
   * an id to send.
   */
  asksForNumber?: true;
  refusal?: RegisterstartController["refusal"];
  title?: RegExp;
  isUnexpected?: true;
  goesTo?: string;
}

// The stage matters as much as the status. A 401 with a second factor marks that field at the
// stage "code", but counts as unexpected at "sent code"; a 404 is shown at the field in the first
// case and as a message in the second.
test.each<Refused>([
  { status: 404, stage: "code", refusal: "code" },
  { status: 404, stage: "sent code", title: /code_wrong$/ },
  { status: 404, stage: "code", checkStatus: 0, title: /service_offline$/ },
  { status: 409, stage: "code", title: /already_completed_error$/, goesTo: "/" },
  { status: 401, stage: "code", asksForNumber: true, refusal: "second factor" },
  { status: 401, stage: "sent code", asksForNumber: true, isUnexpected: true },
  { status: 401, stage: "code", isUnexpected: true },
  { status: 500, stage: "code", isUnexpected: true },
])("a $stage answered with $status: one message, and what was typed stays", async (answer) => {
  // By default the check for a new password answers 409, which the controller takes for a wrong
  // code. Status 0 in the third row is neither 404 nor 409, so it is reported instead.
  const { status, stage, checkStatus = 409, asksForNumber, refusal, title } = answer;
  if (asksForNumber) {
    const field = {
      customFieldId: "6",
      enabled: true,
      multiFactorAuth: true,
      names: { en: "No." },
    };
    tenant.tenantConfigProfileFieldResponseList = [field as unknown as CustomFieldConfig];
  }
  post.mockRejectedValue(failure(status));
  put.mockRejectedValue(failure(checkStatus));
  const dialog = open();
  // Set directly, without the steps that lead there. No code has been confirmed yet, so the test
  // for a repeated code cannot get in the way.
  dialog.stage = stage;
  dialog.code.type("ZZZ999");
  dialog.registrationCode.type("ZZZ999");
  // Filled in for every row, even where nothing asks for it: without a configured field id, the
  // value must not be sent.
  dialog.twoFactorAuthentication.put("10007");
  await (stage === "code" ? dialog.submitCode() : dialog.submitReceivedCode());

  const [entry] = (post.mock.lastCall![1] as { multiFactorAuth: unknown[] }).multiFactorAuth;
  expect(entry).toEqual(asksForNumber ? { customFieldId: "6", value: "10007" } : null);
  // `refusal` is compared even where the row has none, and must then be undefined.
  expect(dialog).toMatchObject({ stage, code: { typed: "ZZZ999" }, refusal });
  expect(error.mock.calls.map(([, title]) => title)).toEqual(
    title ? [expect.stringMatching(title)] : [],
  );
  expect(unexpectedError).toHaveBeenCalledTimes(answer.isUnexpected ? 1 : 0);
  expect(push.mock.calls).toEqual(answer.goesTo ? [[answer.goesTo]] : []);
});

test("a code for a new password leads there, and back when none is chosen", async () => {
  // The 404 sends the controller on to the check for a new password, which goes through `put`.
  post.mockRejectedValue(failure(404));
  put.mockResolvedValue({ confirmationId: "c1" });
  const dialog = open({ optionalCode: "KEY246" });
  await dialog.submitCode();
  expect(opened).toHaveBeenCalledWith("new password", { confirmationId: "c1" });
  expect(closed).not.toHaveBeenCalled();

  // Has to be provided before the next `open`, since the controller takes the modal service while
  // it is constructed. With "saved" the dialog closes; the null of the first half left it open.
  provide(VlModalService, { showForgotpasswordFinish: async () => "saved" });
  await open({ optionalCode: "KEY246" }).submitCode();
  expect(closed).toHaveBeenCalled();
});

test("an address that is in use is said to be so until it changes", async () => {
  const dialog = open();
  dialog.useremailOrPhoneNumber.type("anna@corp.example");
  post.mockRejectedValue(failure(409));
  await dialog.submitAddress();
  expect(dialog.refusal).toBe("address");
  // The refusal belonged to the address that was sent, so a changed field withdraws it without a
  // new request.
  dialog.useremailOrPhoneNumber.type("ann@corp.example");
  dialog.useremailOrPhoneNumber.leave();
  expect(dialog.refusal).toBeUndefined();
});
