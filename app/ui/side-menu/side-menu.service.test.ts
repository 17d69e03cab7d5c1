/*
 * Drives the side menu with mouse moves sent to the document, as a person would cause them, and
 * checks whether it is open afterwards. Before each test the screen is made large and the menu
 * starts to listen, and after it the listening ends, so that no listener is left to answer the
 * next test's mouse.
 */
import { afterEach, beforeEach, expect, test } from "vitest";
import { Config } from "@/config";
import { inject } from "@/registry";
import { overlayStack } from "@/ui/overlay/overlay-stack";
import { SideMenuService } from "./side-menu.service";

let menu: SideMenuService;
let stopServing: () => void;

beforeEach(() => {
  menu = inject(SideMenuService);
  Object.assign(Config.ScreenDimensions, { width: 1400, height: 900 });
  stopServing = menu.serve(true);
});
afterEach(() => stopServing());

function moveMouse(clientX: number, buttons = 0, clientY = 600): void {
  document.dispatchEvent(new MouseEvent("mousemove", { clientX, clientY, buttons }));
}

test("the mouse opens the menu at the edge, and closes only what it has opened", () => {
  moveMouse(20);
  expect([menu.isOpen, menu.isModal]).toEqual([true, false]);
  // The menu reaches to 310: at 300 the mouse is still on it, at 320 it has left.
  moveMouse(300);
  expect(menu.isOpen).toBe(true);
  moveMouse(320);
  expect(menu.isOpen).toBe(false);

  menu.open();
  moveMouse(320);
  expect(menu.isOpen).toBe(true);
});

test("on demand, the menu stays when the mouse leaves it, until it is closed once", () => {
  // Asked for before the menu is open, this lasts until the first close, so the second round
  // closes as usual.
  menu.doNotCloseOnMouseMove();
  moveMouse(20);
  moveMouse(320);
  expect(menu.isOpen).toBe(true);
  menu.close();
  moveMouse(20);
  moveMouse(320);
  expect(menu.isOpen).toBe(false);
});

test("the mouse opens nothing beside a locked menu, below a dialog or in a small window", () => {
  const close = overlayStack.add({ dismiss() {} });
  moveMouse(20);
  close();
  // One below the 1024 from which the mouse may open it.
  Config.ScreenDimensions.width = 1023;
  moveMouse(20);
  Config.ScreenDimensions.width = 1400;
  menu.toggleLock();
  moveMouse(20);
  expect(menu.isOpen).toBe(false);
});

test("the menu never covers a control that somebody reaches for, nor what he drags", () => {
  Config.ScreenDimensions.width = 1900;
  const row = document.createElement("li");
  const handle = row.appendChild(document.createElement("button"));
  // From x 30 up to 59 the pointer meets the row above y 600 and its button from there down,
  // elsewhere the body.
  const inRow = (y: number) => (y < 600 ? row : handle);
  document.elementFromPoint = (x, y) => (x >= 30 && x < 60 ? inRow(y) : document.body);
  moveMouse(140);
  moveMouse(45);
  moveMouse(45, 0, 590);
  moveMouse(20, 1);
  expect(menu.isOpen).toBe(false);
  moveMouse(20);
  expect(menu.isOpen).toBe(true);
});
