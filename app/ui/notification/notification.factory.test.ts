/*
 * Checks how long toasts stay, when they block the page, and how errors become popups. Time is
 * faked before each test, so a toast or popup goes only when the clock is advanced. The user
 * service is a stub that reads a shared flag, which decides whether an error offers to sign out.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { UserService } from "@/base/session/user.service";
import { inject, provide } from "@/registry";
import { overlayStack } from "@/ui/overlay/overlay-stack";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { NotificationFactory } from "./notification.factory";

const signOut = vi.fn();
let isSignedIn = false;

beforeEach(() => {
  vi.useFakeTimers();
  provide(UserService, { signedIn: () => isSignedIn, signOut });
});

// The number is the expected time in milliseconds. A time of 0 counts as none given, so that
// information stays for its usual 4000.
test.each<[string, (notifications: NotificationFactory) => void, number]>([
  ["success", (n) => n.success("a"), 1000],
  ["success with a time", (n) => n.success("a", undefined, { showTime: 3000 }), 3000],
  ["long success", (n) => n.successWithLongShowTime("a"), 3000],
  ["success with a link", (n) => n.successWithLink("a", undefined, "b", "#/c"), 4000],
  ["information", (n) => n.info("a", undefined, { showTime: 0 }), 4000],
  ["warning", (n) => n.warning("a"), 3000],
])("%s shows for its time and lets taps through", (_, show, time) => {
  const notifications = inject(NotificationFactory);
  show(notifications);
  expect(overlayStack.isCovered()).toBe(false);
  // Stops one millisecond short, at 999 for a plain success, to prove that the toast does not go
  // early.
  vi.advanceTimersByTime(time - 1);
  expect(notifications.toast).toBeDefined();
  vi.advanceTimersByTime(1);
  expect(notifications.toast).toBeUndefined();
});

test("work that goes on keeps the page from being used until it is over", () => {
  const notifications = inject(NotificationFactory);
  notifications.showWithSpinner("Saving");
  // Without a show time no timer is set, so even 100 seconds change nothing.
  vi.advanceTimersByTime(100_000);
  expect(overlayStack.isCovered()).toBe(true);
  // The overlay of a spinner ignores being dismissed; only hiding or replacing the toast releases
  // the page.
  overlayStack.dismissTopmost();
  expect(notifications.toast).toMatchObject({ message: "Saving" });

  notifications.success();
  expect(notifications.toast).toMatchObject({ kind: "success" });
  expect(overlayStack.isCovered()).toBe(false);
});

test("an error replaces the toast, offers to sign out, and goes after a minute", async () => {
  const notifications = inject(NotificationFactory);
  const popups = inject(VlPopupService);
  notifications.showWithSpinner();
  const closed = notifications.unexpectedError();
  expect(notifications.toast).toBeUndefined();
  // Nobody is signed in yet, so there is only the button to close. The popup is there without
  // waiting, as nothing before it pauses.
  expect(popups.popups[0]?.content.buttons).toHaveLength(1);
  vi.advanceTimersByTime(60_000);
  await closed;
  expect(popups.popups).toEqual([]);

  isSignedIn = true;
  void notifications.unexpectedError();
  const [popup] = popups.popups;
  // The button to sign out is put in front of the one to close, hence index 0.
  popup?.tap(popup.content.buttons[0]!);
  expect(signOut).toHaveBeenCalledOnce();
});

test("an error that several files have in common is said once", async () => {
  const notifications = inject(NotificationFactory);
  const { popups } = inject(VlPopupService);
  void notifications.error("Please try again.", "The upload did not work!");
  // Can be awaited although nobody closes a popup: the same title and body are already open, so it
  // resolves at once. The next error differs in its title alone and gets its own popup.
  await notifications.error("Please try again.", "The upload did not work!");
  void notifications.error("Please try again.", "The post was not saved!");
  expect(popups).toHaveLength(2);
});
