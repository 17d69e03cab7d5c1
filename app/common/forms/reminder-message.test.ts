/*
 * Checks which reminder counts at moments around a fixed time limit, and that no reminder gives no
 * text.
 */
import { expect, test } from "vitest";
import { findCurrentReminderMessage } from "./reminder-message";

const REMINDER = {
  responseDateTimeLimit: "2026-12-18T12:00:00Z",
  responseReminders: [
    { hours: 24, message: { en: "One day left" } },
    { hours: 2 },
    { hours: 72, message: { en: "Three days left" } },
  ],
};

// Hours left: 96, 72, 3 and 1. At exactly 72 that reminder is already due; at 3, the one of 24 is
// the nearest.
test.each([
  ["2026-12-14T12:00:00Z", undefined],
  ["2026-12-15T12:00:00Z", "Three days left"],
  ["2026-12-18T09:00:00Z", "One day left"],
  // The last one is without words.
  ["2026-12-18T11:00:00Z", undefined],
])("at %s, the reminder says %o", (at, message) => {
  expect(findCurrentReminderMessage(REMINDER, at)).toBe(message);
  expect(findCurrentReminderMessage(undefined, at)).toBeUndefined();
});
