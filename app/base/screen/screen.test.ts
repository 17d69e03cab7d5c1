/*
 * Feeds sizes through mocked getters and positions through `scrollTop`, then dispatches the event
 * on which the services read them. The limits between the kinds of window are checked on both
 * sides.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { Config } from "@/config";
import { inject } from "@/registry";
import { classifyScreen } from "./screen-dimensions";
import { ScrollUtilService } from "./scroll-util.service";
import { VlScreenDimensionsService } from "./vl-screen-dimensions.service";

let size: { width: number; height: number };

function resize(width: number, height = 800): void {
  size = { width, height };
  dispatchEvent(new Event("resize"));
}

// The getters read `size` only when asked, so a test calls `resize` before it injects the service,
// whose constructor measures at once.
beforeEach(() => {
  const page = document.documentElement;
  vi.spyOn(page, "clientWidth", "get").mockImplementation(() => size.width);
  vi.spyOn(page, "clientHeight", "get").mockImplementation(() => size.height);
});

test.each([
  [530, { isPhone: true, isTablet: false }],
  [531, { isPhone: false, isTablet: true }],
  [768, { isPhone: false, isTablet: true }],
  [769, { isPhone: false, isTablet: false }],
])("a window %i pixels wide is %o", (width, kind) => {
  expect(classifyScreen(width, 800)).toMatchObject(kind);
  // Text twice as large needs twice the room.
  expect(classifyScreen(2 * width, 800, 2)).toMatchObject(kind);
});

test("a change of size is told once", () => {
  const error = vi.spyOn(vlRemoteLogger, "error").mockImplementation(() => {});
  resize(480);
  const seen: number[] = [];
  const end = inject(VlScreenDimensionsService).onInitAndResize(({ width }) => seen.push(width));
  resize(480);
  resize(481);
  expect(Config.ScreenDimensions).toMatchObject({ width: 481, isPhone: true });

  // Without a height the size is logged and kept from the callbacks, so 481 is seen once.
  resize(481, 0);
  expect(error).toHaveBeenCalledOnce();
  resize(700);
  end();
  resize(800);
  expect(seen).toEqual([480, 481, 700]);
});

test("what floats over a page gives way while somebody reads on", () => {
  const scroll = inject(ScrollUtilService);
  const page = document.createElement("div");
  page.className = "content-aria";
  document.body.append(page);
  // The first event sets the reference to 10. 160 is exactly 150 away and changes nothing, 161
  // hides. From 400, 260 is only 140 back, 249 is 151 back and shows again.
  const isAway = [10, 160, 161, 400, 260, 249, 99].map((position) => {
    page.scrollTop = position;
    page.dispatchEvent(new Event("scroll"));
    return scroll.isScrolledDown;
  });
  expect(isAway).toEqual([false, false, true, true, true, false, false]);
  page.remove();
});
