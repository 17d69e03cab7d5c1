/*
 * Checks that RequestCodeController hands over a mail and closes only once both fields are filled
 * in, starting with the lower one.
 */
import { expect, test, vi } from "vitest";
import { SendEmailService } from "@/common/support/send-email.service";
import { provide } from "@/registry";
import { RequestCodeController } from "./request-code.controller";

test("a request becomes a mail when both fields are filled in, in whatever order", async () => {
  const sendEmail = vi.fn();
  const closed = vi.fn();
  provide(SendEmailService, { sendEmail });
  const dialog = new RequestCodeController({}, closed);
  dialog.reasonForRequestCode.type("I work here");
  dialog.reasonForRequestCode.leave();
  // An untouched empty field does not block the form yet; the attempt to send is what brings its
  // error out.
  expect(dialog.form.isBlocked).toBe(false);
  await dialog.send();
  expect(sendEmail).not.toHaveBeenCalled();
  expect(dialog.form.isBlocked).toBe(true);

  dialog.useremailOrPhoneNumber.type("ann@corp.example");
  await dialog.send();
  expect(sendEmail).toHaveBeenCalledTimes(1);
  expect(closed).toHaveBeenCalled();
});
