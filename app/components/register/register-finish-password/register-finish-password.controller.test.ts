/*
 * Drives the password dialog with fakes for the back end, the navigation and the notices. The
 * first test leads one dialog through each kind of refusal to a password that is taken; the second
 * covers a registration that is already complete. Whether the dialog closes and whether the app
 * goes home are checked apart, as a conflict does only the former.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { RequestFailure } from "@/base/requests/http-client";
import { RegistrationDataService } from "@/common/registration/registration-data.service";
import { provide } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { RegisterFinishPasswordController } from "./register-finish-password.controller";

/**
 * With no answer set it returns undefined, which the dialog takes for success.
 */
const updateRegistrationPassword = vi.fn<RegistrationDataService["updateRegistrationPassword"]>();
const navigateToHome = vi.fn();
const error = vi.fn(async (_body: unknown, _title: unknown) => undefined);
const closed = vi.fn();

beforeEach(() => {
  vi.clearAllMocks();
  provide(RegistrationDataService, { updateRegistrationPassword });
  provide(NavigationService, { navigateToHome });
  provide(NotificationFactory, { error });
});

/**
 * Puts the reason where the dialog looks for it, in the details of the status. Without a password
 * there, the failure says nothing about the password.
 */
function failure(status: number, password?: string) {
  const data = { status: { details: { password } } };
  return new RequestFailure(status, data, {}, { method: "POST", url: "" });
}

test("a password that the app or the back end refuses is said to be so, until one is taken", async () => {
  const dialog = new RegisterFinishPasswordController({ registrationId: "r1" }, closed);
  const { password } = dialog;
  // The last one is longer than the eight characters that pass further down, so only its space is
  // at fault.
  for (const [typed, mistake] of [
    ["", "required"],
    ["abc", "minlength"],
    ["abc defgh", "space"],
  ] as const) {
    password.field.type(typed);
    await dialog.save();
    expect(password.field.shownError).toBe(mistake);
  }
  expect(updateRegistrationPassword).not.toHaveBeenCalled();

  // Holds for one call only: the second password meets the default answer and is taken.
  updateRegistrationPassword.mockRejectedValueOnce(failure(400, "TOO_COMMON"));
  password.field.type("12345678");
  await dialog.save();
  expect(password.refusal).toBe("TOO_COMMON");
  password.field.type("welcome-2026");
  await dialog.save();
  expect(password.refusal).toBeUndefined();
  expect(updateRegistrationPassword).toHaveBeenLastCalledWith("r1", "welcome-2026");
  // Once in all, so the refused attempt before has left the dialog open.
  expect(closed).toHaveBeenCalledTimes(1);
  expect(navigateToHome).toHaveBeenCalledTimes(1);
});

test("who has finished on another device is told to sign in", async () => {
  updateRegistrationPassword.mockRejectedValueOnce(failure(409));
  const dialog = new RegisterFinishPasswordController({ registrationId: "r1" }, closed);
  dialog.password.field.type("welcome-2026");
  await dialog.save();
  // The second argument of a notice is its title.
  expect(error.mock.lastCall![1]).toMatch(/already_completed_error$/);
  expect(closed).toHaveBeenCalled();
  expect(navigateToHome).not.toHaveBeenCalled();
});
