/*
 * Checks that desktopNotifications.show answers and acts by the kind of device, with a stub in
 * place of the browser's Notification.
 */
import { afterEach, expect, test, vi } from "vitest";
import { Config } from "@/config";
import { desktopNotifications } from "./desktop-notifications";

afterEach(() => {
  Config.isMobileOrTablet = false;
});

test.each([
  { device: "a computer", isMobileOrTablet: false },
  { device: "a phone, whose browser would fail", isMobileOrTablet: true },
])("whether news can stand beside the app on $device", ({ isMobileOrTablet }) => {
  Config.isMobileOrTablet = isMobileOrTablet;
  const notification = vi.fn();
  // Permission is granted in both cases, so only isMobileOrTablet can make the answer differ.
  vi.stubGlobal("Notification", Object.assign(notification, { permission: "granted" }));
  const news = { title: "Corvane", body: "A new post", onClick: () => {} };
  expect(desktopNotifications.show(news)).toBe(!isMobileOrTablet);
  expect(notification).toHaveBeenCalledTimes(isMobileOrTablet ? 0 : 1);
});
