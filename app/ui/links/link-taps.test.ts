/*
 * Sends clicks and touches to a link on the page and checks which mocked service receives its
 * address. The real listeners sit on the document for the whole run, while each test puts its own
 * links into the body. Fake timers let a finger rest on a link without real waiting.
 */
import { beforeAll, beforeEach, expect, test, vi } from "vitest";
import { provide } from "@/registry";
import { LinkActionSheetService } from "@/ui/action-sheet/link-action-sheet.service";
import { watchLinks } from "./link-taps";
import { VlOpenUrlService } from "./vl-open-url.service";

const openUrlInAppBrowser = vi.fn();
const openUrl = vi.fn();
const showUrlActionSheet = vi.fn();
const showEmailActionSheet = vi.fn();

// Once is enough, and more would add the unnamed listeners again. The services are looked up at
// the time of a tap, so the mocks provided later are still found.
beforeAll(watchLinks);

beforeEach(() => {
  vi.useFakeTimers();
  vi.clearAllMocks();
  provide(VlOpenUrlService, { openUrl, openUrlInAppBrowser });
  provide(LinkActionSheetService, { showUrlActionSheet, showEmailActionSheet });
});

function addLink(address: string): HTMLElement {
  const link = document.createElement("a");
  link.href = address;
  document.body.replaceChildren(link);
  return link;
}

function touch(link: HTMLElement, type: string, ...places: number[]): void {
  const touches = places.map((clientX) => ({ clientX, clientY: 0 }));
  // It has to bubble, because the touch listeners wait on the document.
  link.dispatchEvent(Object.assign(new Event(type, { bubbles: true }), { touches }));
}

test.each([
  { address: "https://a.com/?q=%26", opens: true },
  { address: "mailto:ann@a.com", opens: true },
  { address: "tel:+4930", opens: true },
  { address: "#/dashboard", opens: false },
])("the app opens $address itself: $opens", ({ address, opens }) => {
  // Without `cancelable`, `defaultPrevented` would stay false even for links that the app opens.
  const tap = new MouseEvent("click", { bubbles: true, cancelable: true });
  addLink(address).dispatchEvent(tap);
  expect(openUrlInAppBrowser.mock.calls).toEqual(opens ? [[address]] : []);
  expect(tap.defaultPrevented).toBe(opens);
});

test("the browser of a phone has some pages to itself", () => {
  const link = addLink("https://a.com/");
  link.dataset.opensOutside = "";
  link.click();
  expect(openUrl).toHaveBeenCalledExactlyOnceWith("https://a.com/");
  expect(openUrlInAppBrowser).not.toHaveBeenCalled();
});

test("only one finger that rests on a link asks what can be done with it", () => {
  const link = addLink("https://a.com/");
  touch(link, "touchstart", 10);
  // A move of 40 pixels gives up the hold, so running the timers afterwards shows nothing.
  touch(link, "touchmove", 50);
  vi.runAllTimers();
  touch(link, "touchstart", 10);
  // The second finger ends the hold that the first has just begun.
  touch(link, "touchstart", 10, 90);
  vi.runAllTimers();
  expect(showUrlActionSheet).not.toHaveBeenCalled();

  touch(link, "touchstart", 10);
  vi.runAllTimers();
  expect(showUrlActionSheet).toHaveBeenCalledExactlyOnceWith("https://a.com/");
  touch(addLink("mailto:ann@a.com"), "touchstart", 10);
  vi.runAllTimers();
  expect(showEmailActionSheet).toHaveBeenCalledExactlyOnceWith("mailto:ann@a.com");
});
