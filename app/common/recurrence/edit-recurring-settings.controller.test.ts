/*
 * Checks that a yearly rule which starts on March 31 and is set to April gets day 30, the last
 * that April has.
 */
import { expect, test, vi } from "vitest";
import { EditRecurringSettingsController } from "./edit-recurring-settings.controller";

test("a yearly rule names a day that its month has", () => {
  const close = vi.fn();
  const vm = new EditRecurringSettingsController({ start: "2026-03-31" }, close);
  vm.repeat = "yearly";
  vm.month = 4;
  vm.done();
  expect(close.mock.lastCall![0]).toEqual({ repeat: "yearly", day: 30, month: 4, interval: 1 });
});
