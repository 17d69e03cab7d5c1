/*
 * Follows a VisitorMessage from its first text to the hand-over to SendEmailService, which is
 * replaced by a mock. The same message is sent twice, first with a blank text and then with words
 * and a picture.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { provide } from "@/registry";
import { SendEmailService } from "./send-email.service";
import { VisitorMessage } from "./visitor-message";

const sendEmailWithFiles = vi.fn();
beforeEach(() => {
  sendEmailWithFiles.mockClear();
  provide(SendEmailService, { sendEmailWithFiles });
});

test("a message is sent with its picture, and one without words stays", async () => {
  const message = new VisitorMessage("Dear Sir");
  const close = vi.fn();
  expect(message.hasChanged).toBe(false);

  // A blank counts as a change from the first text, yet not as an answer to the required field.
  message.text.type(" ");
  message.text.leave();
  await message.send("Job posting", close);
  expect([sendEmailWithFiles.mock.calls, close.mock.calls]).toEqual([[], []]);
  expect([message.text.shownError, message.hasChanged]).toEqual(["required", true]);

  message.text.type("Hello");
  message.picture.change = new Blob(["a"], { type: "image/png" });
  await message.send("Job posting", close);
  // The blob holds the single letter "a", which is YQ== in Base64.
  const picture = "data:image/png;base64,YQ==";
  expect(sendEmailWithFiles.mock.calls).toEqual([["Job posting", "Hello", [picture]]]);
  expect(close).toHaveBeenCalledTimes(1);
});
