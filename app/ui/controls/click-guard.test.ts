import { expect, test, vi } from "vitest";
import { overlayStack } from "@/ui/overlay/overlay-stack";
import { guardClicks } from "./click-guard";

test("the second of two quick clicks does nothing, unless something was typed or it may", () => {
  document.body.innerHTML = `<button>Save</button><input>
    <div data-allow-fastclick><button>Plus</button></div>
    <div role="toolbar"><button>Undo</button><button aria-haspopup="menu">Font</button></div>`;
  const [save, plus, undo, font] = document.querySelectorAll("button");
  const clicked = vi.fn();
  document.body.addEventListener("click", clicked);
  guardClicks();
  const clickAt = (control: Element | undefined, timeStamp: number, mouse: MouseEventInit = {}) => {
    const click = new MouseEvent("click", { bubbles: true, ...mouse });
    Object.defineProperty(click, "timeStamp", { value: timeStamp });
    control?.dispatchEvent(click);
    return clicked.mock.calls.length;
  };
  expect([1000, 1300, 1600].map((time) => clickAt(save, time))).toEqual([1, 1, 2]);
  document.querySelector("input")?.dispatchEvent(new Event("input", { bubbles: true }));
  expect(clickAt(save, 1700)).toBe(3);
  expect([2000, 2100].map((time) => clickAt(plus, time))).toEqual([4, 5]);
  expect([2200, 2300].map((time) => clickAt(undo, time))).toEqual([6, 7]);
  expect([2400, 2500].map((time) => clickAt(font, time))).toEqual([8, 8]);

  const [here, elsewhere] = [10, 100].map((clientX) => ({ clientX, detail: 1 }));
  expect(clickAt(save, 3000, here)).toBe(9);
  expect(clickAt(document.body, 3200, here)).toBe(10);
  // What has opened between the two clicks is neither closed nor used by the second.
  overlayStack.add({ dismiss() {} })();
  expect(clickAt(document.body, 3300, here)).toBe(10);
  expect(clickAt(document.body, 3300, elsewhere)).toBe(11);
  expect(clickAt(document.body, 3500, here)).toBe(12);
});

test("a key that is held does not answer the question that it has opened", () => {
  document.body.innerHTML = `<button>Yes</button><input>`;
  guardClicks();
  const press = (selector: string, repeat: boolean) => {
    const init = { key: "Enter", repeat, bubbles: true, cancelable: true };
    return document.querySelector(selector)!.dispatchEvent(new KeyboardEvent("keydown", init));
  };
  expect([press("button", false), press("button", true), press("input", true)]).toEqual([
    true,
    false,
    true,
  ]);
});
