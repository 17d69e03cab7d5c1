/*
 * Tests both ways of asking for a code, at once or by hand, and then entering it. The services are
 * replaced by mocks before each test, and the dialogs are driven through their controller alone.
 * Where a request runs without a promise to await, the tests wait for its visible effect.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { RequestFailure } from "@/base/requests/http-client";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { UserDataService } from "@/common/users/user-data.service";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ForgotpasswordStartController } from "./forgotpassword-start.controller";

const requestNewPassword = vi.fn<UserDataService["requestNewPassword"]>();
const checkNewPasswordCode = vi.fn<UserDataService["checkNewPasswordCode"]>();
/**
 * The unused parameters give the recorded calls their type, so that a test can read the title at
 * index 1.
 */
const error = vi.fn(async (_body: unknown, _title: unknown) => undefined);
const closed = vi.fn();
/**
 * Set when the dialog for the new password opens; calling it closes that dialog.
 */
let closeNewPassword: () => void;

/**
 * Builds a server failure with just a status: 404 for an unknown name, 409 for a wrong code.
 */
const failure = (status: number) =>
  new RequestFailure(status, undefined, {}, { method: "POST", url: "" });

beforeEach(() => {
  vi.clearAllMocks();
  // Pins the language, so that the result does not hang on the machine. The first test expects
  // 0170 1234567 to be sent as +491701234567.
  vi.spyOn(navigator, "language", "get").mockReturnValue("de-DE");
  requestNewPassword.mockReset().mockResolvedValue({});
  provide(UserDataService, { requestNewPassword, checkNewPasswordCode });
  provide(NotificationFactory, { error });
  provide(VlUpdateService, { isOnline: () => true, afterStartup: vi.fn(), onInterval: vi.fn() });
  provide(VlModalService, {
    showForgotpasswordFinish: () =>
      new Promise((resolve) => (closeNewPassword = () => resolve(null))),
  });
});

test("the app asks at once for somebody whom it knows, and the code can be entered meanwhile", async () => {
  const dialog = new ForgotpasswordStartController(
    { currentEnteredUseremail: "0170 1234567", sendImmediately: true },
    closed,
  );
  // Read before anything is awaited: the stage is there from the start, not only after the answer.
  expect(dialog.stage).toBe("sent code");
  await vi.waitFor(() => expect(requestNewPassword).toHaveBeenCalled());
  expect(requestNewPassword.mock.calls).toEqual([[{ mobilePhoneNumber: "+491701234567" }, true]]);
});

test.each([{ sendImmediately: true }, { sendImmediately: false }])(
  "nobody is sent to a mailbox in vain: $sendImmediately",
  async ({ sendImmediately }) => {
    requestNewPassword.mockRejectedValue(failure(404));
    const currentEnteredUseremail = "ann@corp.example";
    const dialog = new ForgotpasswordStartController(
      { currentEnteredUseremail, sendImmediately },
      closed,
    );
    // In the other case the constructor has already sent the request.
    if (!sendImmediately) await dialog.requestCode();
    // The controller sets isUnknown after the stage, so once it is true, the stage is settled too.
    await vi.waitFor(() => expect(dialog.isUnknown).toBe(true));
    expect(dialog).toMatchObject({
      stage: "name",
      isPhoneNumber: false,
      useremailOrPhoneNumber: { typed: currentEnteredUseremail },
    });
  },
);

test("a wrong code stays to be corrected; a right one leads on, and both dialogs close together", async () => {
  const dialog = new ForgotpasswordStartController({}, closed);
  dialog.stage = "earlier code";
  // An entry that the code field does not accept must not reach the server.
  dialog.confirmationCode.type("KEY 24");
  await dialog.checkCode();
  expect(checkNewPasswordCode).not.toHaveBeenCalled();

  checkNewPasswordCode.mockRejectedValueOnce(failure(409));
  dialog.confirmationCode.type("KEY247");
  await dialog.checkCode();
  expect(error.mock.lastCall![1]).toMatch(/code_wrong$/);
  expect(dialog.confirmationCode.typed).toBe("KEY247");

  checkNewPasswordCode.mockResolvedValue("c1");
  dialog.confirmationCode.type("KEY246");
  const checked = dialog.checkCode();
  // Awaiting checkCode here would hang, because it ends only when the second dialog closes. The
  // resolver being there shows that this dialog is open.
  await vi.waitFor(() => expect(closeNewPassword).toBeDefined());
  expect(closed).not.toHaveBeenCalled();
  closeNewPassword();
  await checked;
  expect(closed).toHaveBeenCalled();
});
