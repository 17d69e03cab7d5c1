import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { createApp, h, withDirectives } from "vue";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { Config } from "@/config";
import { type FakePhone, installFakeBridge } from "@/device/fake-bridge";
import { inject, provide } from "@/registry";
import { vAnimateElementIntoViewWhenKeyboardOpens } from "./animate-into-view";
import { VlKeyboardMessagesService } from "./vl-keyboard-messages.service";
import { VlKeyboardService } from "./vl-keyboard.service";

let phone: FakePhone;
let resume: () => void;

beforeEach(async () => {
  phone = installFakeBridge("android");
  provide(VlUpdateService, {
    onResumeOrOnline: (callback) => (resume = () => callback("Resume")),
  });
  inject(VlKeyboardService).config();
  await new Promise((done) => setTimeout(done));
  phone.told.length = 0;
});
afterEach(() => {
  delete window.deviceBridge;
  Config.deviceModel = undefined;
  Config.OS.isIOS = false;
  document.body.className = "";
});

test("the bar that closes lists of choices belongs to its first owner", async () => {
  const keyboard = inject(VlKeyboardService);
  const endOfProfile = keyboard.activateWorkaroundForHtmlSelects();
  const endOfEvent = keyboard.activateWorkaroundForHtmlSelects();
  endOfEvent();
  await vi.waitFor(() => expect(phone.told).toEqual(["accessory bar true"]));
  endOfProfile();
  await vi.waitFor(() => expect(phone.told).toEqual(["accessory bar true", "accessory bar false"]));
});

describe("a composer", () => {
  let messages: VlKeyboardMessagesService;
  let footer: HTMLElement;
  let content: HTMLElement;
  let end: () => void;
  const lift = () => [footer.style.transform, content.style.transform];

  beforeEach(() => {
    messages = inject(VlKeyboardMessagesService);
    footer = document.createElement("footer");
    content = document.createElement("main");
    end = messages.initMessagesKeyboard(footer, content);
  });

  test("stands above the keyboard while it is open", () => {
    phone.openKeyboard(300);
    expect(lift()).toEqual(["translateY(-300px)", "translateY(-300px)"]);
    expect([...document.body.classList]).toEqual(["vl-keyboard-open", "vl-messages-keyboard-open"]);
    phone.openKeyboard(250);
    expect(lift()[0]).toBe("translateY(-250px)");
    phone.closeKeyboard();
    expect(lift()).toEqual(["", ""]);
    expect(document.body.className).toBe("");
  });

  test("stays where it is while something is open over it, where another may be", async () => {
    phone.openKeyboard(300);
    const endPause = messages.pauseListener();
    expect(lift()).toEqual(["", ""]);
    await vi.waitFor(() => expect(inject(VlKeyboardService).isKeyboardOpen()).toBe(false));

    const comment = document.createElement("footer");
    const endComment = messages.initMessagesKeyboard(comment);
    phone.openKeyboard(300);
    expect([comment.style.transform, ...lift()]).toEqual(["translateY(-300px)", "", ""]);

    endComment();
    endPause();
    phone.openKeyboard(300);
    expect(lift()[0]).toBe("translateY(-300px)");
  });

  test.each([
    { isIOS: false, shown: ["show keyboard", "show keyboard"] },
    { isIOS: true, shown: [] },
  ])("gets its keyboard back after a pause of the app: %o", async ({ isIOS, shown }) => {
    vi.useFakeTimers();
    Config.OS.isIOS = isIOS;
    phone.openKeyboard(300);
    vi.spyOn(window.deviceBridge!.keyboard, "isVisible", "get").mockReturnValue(false);
    resume();
    await vi.advanceTimersByTimeAsync(1000);
    expect(phone.told).toEqual(shown);
  });

  test("that has ended hears nothing any more", () => {
    end();
    phone.openKeyboard(300);
    expect(lift()).toEqual(["", ""]);
  });
});

test("phones with keys of their own leave room for their suggestions", () => {
  Config.deviceModel = "BBF100-1";
  const footer = document.createElement("footer");
  inject(VlKeyboardMessagesService).initMessagesKeyboard(footer);
  footer.dispatchEvent(new Event("focusin"));
  expect(footer.style.transform).toBe("translateY(-40px)");
  footer.dispatchEvent(new Event("focusout"));
  expect(footer.style.transform).toBe("");
});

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
  phone.openKeyboard(300);
  phone.closeKeyboard();
  form.unmount();
  phone.openKeyboard(300);
  expect(moved).toEqual(moves);
  block.remove();
});
