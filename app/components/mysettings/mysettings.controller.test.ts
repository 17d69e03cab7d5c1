/*
 * Checks where the settings dialog sends the code for a new password, and what it does when the
 * user record cannot be loaded. Modal, user and notification services are doubles, provided before
 * the controller is made, since it injects some of them in its fields.
 */
import { expect, test, vi } from "vitest";
import { UserCacheService } from "@/common/users/user-cache.service";
import type { UserWrapper } from "@/common/users/user-wrapper";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { MySettingsController } from "./mysettings.controller";

const email = "anna@corvane.example";
const mobilePhoneNumber = "+491701234567";

// The flag emailExists decides between address and number. Without a user there is no name, so
// nothing may be sent at once.
test.each([
  { user: { emailExists: true, email, mobilePhoneNumber }, name: email },
  { user: { emailExists: false, mobilePhoneNumber }, name: mobilePhoneNumber },
  { user: undefined, name: undefined },
])("the code for a new password goes to $name", ({ user, name }) => {
  const [showForgotpassword, closeModal] = [vi.fn(async () => null), vi.fn()];
  provide(VlModalService, { showForgotpassword });
  provide(UserCacheService, { currentUser: user && ({ user } as UserWrapper) });
  new MySettingsController({}, closeModal).showSetNewPasswordModal();
  expect(closeModal).toHaveBeenCalled();
  expect(showForgotpassword).toHaveBeenCalledWith({
    currentEnteredUseremail: name,
    sendImmediately: Boolean(name),
  });
});

test("without the person's record the settings close, and say why", async () => {
  const [error, closeModal] = [vi.fn(async () => undefined), vi.fn()];
  // The constructor injects this service, though the test opens no dialog.
  provide(VlModalService, {});
  provide(NotificationFactory, { error });
  // A plain error, which the server error service is expected to leave to the controller.
  // Otherwise the dialog would stay open.
  provide(UserCacheService, { getCurrentUser: () => Promise.reject(new Error("No such person")) });
  await new MySettingsController({}, closeModal).beforeEnter();
  expect(closeModal).toHaveBeenCalled();
  expect(error).toHaveBeenCalled();
});
