/*
 * Runs DeviceCalendarService against a fake phone that records in `told` what it was asked to do.
 * The tests cover a new date in a chosen calendar, a choice that was cancelled, and a copy that is
 * there already. The dialog is a mock, so a test sets the person's choice beforehand.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { DeviceDate } from "@/device/calendar";
import { type FakePhone, installFakeBridge } from "@/device/fake-bridge";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject, provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { DeviceCalendarService } from "./device-calendar.service";

const DATE = {
  title: "Barbecue",
  notes: "Bring salad",
  isAllDay: false,
  start: new Date("2026-05-12T16:00Z"),
  end: new Date("2026-05-12T17:00Z"),
  reminderMinutes: 120,
};
const success = vi.fn();
const showChooseElement = vi.fn<VlModalService["showChooseElement"]>();
let phone: FakePhone;

beforeEach(() => {
  // The mock outlives a single test: the success of the first would still count in the second,
  // which expects none.
  success.mockClear();
  phone = installFakeBridge("ios");
  provide(NotificationFactory, { success });
  provide(VlModalService, { showChooseElement });
});
afterEach(() => delete window.deviceBridge);

/** As an event of the app that the phone knows already. */
const copyOf = (id: string): DeviceDate & { id: string } => ({
  ...DATE,
  id: `copy of ${id}`,
  notes: `Bring salad\n\n---\nRef: ${id}`,
});

test("a date goes into the calendar that the person chooses, among those that can be written", async () => {
  showChooseElement.mockResolvedValue("home");
  expect(await inject(DeviceCalendarService).save(DATE, "87")).toBe(true);
  // The list is compared as a whole, so a calendar that slips through the filter makes the test
  // fail.
  expect(showChooseElement.mock.lastCall![0].elementList).toEqual([
    { value: "home", title: "Home" },
  ]);
  expect(phone.told).toContain("save date home Barbecue");
});

test("whoever chooses no calendar saves nothing, and hears nothing", async () => {
  showChooseElement.mockResolvedValue(null);
  expect(await inject(DeviceCalendarService).save(DATE, "87")).toBe(false);
  // Joined into one text, so a message with "save date" is found whatever calendar and title
  // follow it.
  expect(phone.told.join()).not.toContain("save date");
  expect(success).not.toHaveBeenCalled();
});

test("of several copies, the one of the same event is changed, and not one with a longer number", async () => {
  // The longer number comes first: a search for "Ref: 87" anywhere in the notes would stop at
  // "Ref: 8731" and change the wrong copy.
  window.deviceBridge!.calendar.find = async () => [copyOf("8731"), copyOf("87")];
  expect(await inject(DeviceCalendarService).save(DATE, "87")).toBe(true);
  expect(phone.told).toContain("change date copy of 87 Barbecue");
});
