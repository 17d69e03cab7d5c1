/*
 * Runs the keyboard service and the directive for form fields against a fake phone, whose told
 * list records what the app asks of it. Opening or closing the fake keyboard goes through the
 * service, which makes room on the page and raises the events that the directive hears. The update
 * service must be replaced before config asks for it.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { createApp, h, nextTick, ref, withDirectives } from "vue";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { Config } from "@/config";
import { type FakePhone, installFakeBridge } from "@/device/fake-bridge";
import { inject, provide } from "@/registry";
import { vAnimateElementIntoViewWhenKeyboardOpens } from "./animate-into-view";
import { VlKeyboardService } from "./vl-keyboard.service";

let phone: FakePhone;
let resume: () => void;

beforeEach(async () => {
  phone = installFakeBridge("android");
  provide(VlUpdateService, {
    onResumeOrOnline: (callback) => (resume = () => callback("Resume")),
  });
  inject(VlKeyboardService).config();
  // Lets pending calls from config arrive first, so that the list emptied next holds only what the
  // test itself causes.
  await new Promise((done) => setTimeout(done));
  phone.told.length = 0;
});
afterEach(() => {
  delete window.deviceBridge;
  // Config and the body outlive a test: a leftover model would make room on focus, and a leftover
  // class would let a resume reopen the keyboard.
  Config.deviceModel = undefined;
  Config.OS.isIOS = false;
  document.body.className = "";
});

test("the bar that closes lists of choices stays until the last of them has gone", async () => {
  const ListOfChoices = {
    setup() {
      inject(VlKeyboardService).activateWorkaroundForHtmlSelects();
      return () => h("select");
    },
  };
  const count = ref(2);
  const form = createApp(() => Array.from({ length: count.value }, () => h(ListOfChoices)));
  form.mount(document.createElement("form"));
  count.value = 1;
  await nextTick();
  // The count has fallen from 2 to 1, and only the steps from 0 to 1 and from 1 to 0 reach the
  // phone.
  await vi.waitFor(() => expect(phone.told).toEqual(["accessory bar true"]));
  form.unmount();
  await vi.waitFor(() => expect(phone.told).toEqual(["accessory bar true", "accessory bar false"]));
});

const room = () => document.documentElement.style.getPropertyValue("--vl-keyboard");
const isMarked = () => document.body.classList.contains("vl-keyboard-open");

test("pages end above the keyboard while it is open", () => {
  phone.openKeyboard(300);
  expect(room()).toContain("300px");
  expect(isMarked()).toBe(true);
  phone.closeKeyboard();
  expect([room(), isMarked()]).toEqual(["", false]);
});

test.each([
  { isIOS: false, shown: ["show keyboard", "show keyboard"] },
  { isIOS: true, shown: [] },
])("whoever was writing gets the keyboard back after a pause of the app: %o", async (platform) => {
  vi.useFakeTimers();
  Config.OS.isIOS = platform.isIOS;
  phone.openKeyboard(300);
  // Stays false after the first attempt too, so both timers, at 500 and 1000 ms, ask for the
  // keyboard.
  vi.spyOn(window.deviceBridge!.keyboard, "isVisible", "get").mockReturnValue(false);
  resume();
  await vi.advanceTimersByTimeAsync(1000);
  expect(phone.told).toEqual(platform.shown);
});

test("phones with keys of their own leave room for their suggestions", () => {
  Config.deviceModel = "BBF100-1";
  const field = document.body.appendChild(document.createElement("textarea"));
  field.focus();
  expect(room()).toContain("40px");
  field.remove();
  document.dispatchEvent(new FocusEvent("focusout"));
  expect(room()).toBe("");
});

// With 200 pixels below the field, a keyboard of 300 and a margin of 30, the block moves by 200 -
// 300 - 30 = -130. 400 pixels exceed the 330 needed, so nothing moves.
test.each([
  { spaceBelow: 400, moves: [] },
  { spaceBelow: 200, moves: ["translateY(-130px)", "translateY(0px)"] },
])("a field that the keyboard would cover is moved into view: %o", ({ spaceBelow, moves }) => {
  const moved: unknown[] = [];
  const block = document.createElement("form");
  block.className = "code";
  block.animate = (({ transform }: { transform: string[] }) => moved.push(transform[1])) as never;
  document.body.append(block);

  const options = { target: ".code" };
  const form = createApp(() =>
    withDirectives(h("input"), [[vAnimateElementIntoViewWhenKeyboardOpens, options]]),
  );
  form.mount(block);
  const bottom = innerHeight - spaceBelow;
  vi.spyOn(block.querySelector("input")!, "getBoundingClientRect").mockReturnValue({
    bottom,
  } as DOMRect);

  phone.openKeyboard(300);
  // A second announcement adds no move, since the block is already shifted.
  phone.openKeyboard(300);
  phone.closeKeyboard();
  form.unmount();
  // Unmounting has ended the listeners, so this adds no move either.
  phone.openKeyboard(300);
  expect(moved).toEqual(moves);
  block.remove();
});
