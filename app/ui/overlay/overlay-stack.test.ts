/*
 * Drives the one shared `overlayStack` through the services that open dialogs, popups, sheets and
 * notices, and reads the resulting order back with `isCovered`. Layers outlive a test unless they
 * are closed, so what one test leaves open can change what the next one sees.
 */
import { expect, test, vi } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { inject } from "@/registry";
import { VlActionSheetService } from "@/ui/action-sheet/vl-action-sheet.service";
import { ModalEngineService } from "@/ui/modal/modal-engine.service";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { type Overlay, overlayStack } from "./overlay-stack";

test("what lies over the page goes with its sign-in, all but the dialogs of the next one", async () => {
  const engine = inject(ModalEngineService);
  const view = (name: string) => async () => ({ default: { name } });
  const signIn = vi.fn();
  // This promise has to stay pending through the sign-out, so a spy watches it: awaiting it would
  // block the test.
  void engine
    .showFromBottom(view("SignIn"), {}, { dontCloseOnAutomaticSignOut: true })
    .then(signIn);
  const profile = engine.showFromRight(view("Profile"), {});
  await vi.waitFor(() => expect(engine.dialogs).toHaveLength(2));
  const question = inject(VlPopupService).confirm("Save changes?", "", "Save");
  const menu = inject(VlActionSheetService).show({ buttons: [] });
  inject(NotificationFactory).showWithSpinner();

  appEvents.emit("user:sign-out");
  expect(await Promise.all([profile, question, menu])).toEqual([null, undefined, undefined]);
  expect(inject(NotificationFactory).toast).toBeUndefined();
  expect(signIn).not.toHaveBeenCalled();
  expect(overlayStack.isCovered(engine.dialogs[0])).toBe(false);
  // The sign-in dialog is still on the stack, and the next test expects a page that nothing
  // covers.
  engine.dialogs[0]?.closeModal();
});

test("who types when an error comes goes on, and answers it after a pause", () => {
  vi.useFakeTimers();
  const field = document.body.appendChild(document.createElement("input"));
  const type = () => field.dispatchEvent(new InputEvent("input", { bubbles: true }));
  type();
  void inject(NotificationFactory).error("Not saved", "Error");
  // With the first one, keys come at 0, 200, 400, 600 and 800 ms. The wait first runs out at 300,
  // when the last key is 100 ms old, so another 200 are waited for. The same happens at 500, 700
  // and 900, until 1100 is 300 ms after the last key.
  for (let letter = 0; letter < 4; letter++) {
    vi.advanceTimersByTime(200);
    type();
  }
  expect(overlayStack.isCovered()).toBe(false);
  vi.advanceTimersByTime(300);
  expect(overlayStack.isCovered()).toBe(true);
  overlayStack.dismissTopmost();
  vi.useRealTimers();
});

test("over a locked app lies only what can open it, whatever opens meanwhile", () => {
  const lock: Overlay = { level: "lock", dismiss() {} };
  const unlock = overlayStack.add(lock);
  void inject(VlPopupService).alert("Somebody has written", "", "Close");
  inject(NotificationFactory).showWithSpinner();
  expect(overlayStack.isCovered(lock)).toBe(false);
  // Only a strictly higher level stays above a new overlay. The first alert therefore went beneath
  // the lock, while this one, on the same level, lands on top of it.
  void inject(VlPopupService).alert("Password?", "", "Unlock", { level: "lock" });
  expect(overlayStack.isCovered(lock)).toBe(true);
  const [message, question] = inject(VlPopupService).popups;
  expect([message, question].map((popup) => overlayStack.isCovered(popup))).toEqual([true, false]);
  unlock();
});
