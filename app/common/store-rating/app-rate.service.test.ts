/*
 * Prompts three times, with no bridge, with a phone that reports no feedback and with one that
 * does, and expects a mail only after the last.
 */
import { afterEach, expect, test, vi } from "vitest";
import { SendEmailService } from "@/common/support/send-email.service";
import { BASE_CONFIG } from "@/config";
import { installFakeBridge } from "@/device/fake-bridge";
import { inject, provide } from "@/registry";
import { AppRateService } from "./app-rate.service";

// The bridge hangs on the global window and would reach later tests.
afterEach(() => delete window.deviceBridge);

test("whoever does not like the app can say so to its makers", async () => {
  const sendFeedback = vi.fn(async () => {});
  provide(SendEmailService, { sendFeedback });
  await inject(AppRateService).promptForRating();
  installFakeBridge("ios", { storeRating: { ask: async () => false, openStore: async () => {} } });
  await inject(AppRateService).promptForRating();
  // Covers both prompts so far, the one without a bridge included.
  expect(sendFeedback).not.toHaveBeenCalled();

  installFakeBridge("ios", { storeRating: { ask: async () => true, openStore: async () => {} } });
  await inject(AppRateService).promptForRating();
  const { ratingFeedbackEmailAddress } = BASE_CONFIG.settings;
  expect(sendFeedback).toHaveBeenCalledExactlyOnceWith(ratingFeedbackEmailAddress);
});
