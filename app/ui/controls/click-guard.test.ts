/*
 * Clicks with made-up times and places show which ones the guard lets through to the page. A
 * listener on the body tells: the guard sits on the document and catches clicks on their way down,
 * so a swallowed one never gets there. Both stay for all tests, and the guard remembers its last
 * click, so time runs on from test to test.
 */
import { beforeAll, beforeEach, expect, test, vi } from "vitest";
import { guardClicks } from "./click-guard";

/** Where each test begins: long after the clicks of the one before. */
let now = 0;
const clicked = vi.fn();

beforeAll(() => {
  guardClicks();
  document.body.addEventListener("click", clicked);
});
beforeEach(() => (now += 10_000));

/** Answers whether the click counts. */
function click(control: Element, after: number, mouse: MouseEventInit = {}): boolean {
  clicked.mockClear();
  const event = new MouseEvent("click", { bubbles: true, detail: 1, ...mouse });
  // The browser sets the time itself and it cannot be written, so a property of the event's own
  // covers it.
  Object.defineProperty(event, "timeStamp", { value: now + after });
  control.dispatchEvent(event);
  return clicked.mock.calls.length > 0;
}

test("the second of two quick clicks does nothing, unless something was typed or it may", () => {
  document.body.innerHTML = `<button>Save</button><input>
    <div data-allow-fastclick><button>Plus</button></div>
    <div role="toolbar"><button>Undo</button><button aria-haspopup="menu">Font</button></div>
    <i role="switch" tabindex="0"></i>`;
  const [save, plus, undo, font] = [...document.querySelectorAll("button")] as Element[];
  // The click at 300 is swallowed and not remembered, so the one at 600 is measured from 0 and
  // lies beyond the 500.
  expect([0, 300, 600].map((after) => click(save!, after))).toEqual([true, false, true]);
  document.querySelector("input")!.dispatchEvent(new InputEvent("input", { bubbles: true }));
  expect(click(save!, 700)).toBe(true);
  const countsTwice = (control: Element) => {
    now += 2000;
    return click(control, 0) && click(control, 100);
  };
  const controls = [plus!, undo!, font!, document.querySelector("i")!];
  // Font opens a menu, so the freedom of the toolbar does not hold for it; a switch is not among
  // what is meant once.
  expect(controls.map(countsTwice)).toEqual([true, true, false, true]);
});

test("what has come to lie where somebody has just clicked takes no second click", () => {
  document.body.innerHTML = `<label for="mail">By mail</label><input id="mail" type="checkbox">
    <button>Delete</button><main>Bare ground</main>`;
  const [label, mail, remove, ground] = [...document.body.children] as [Element, ...Element[]];
  const second = (present: Element, target: Element, after = 200, mouse: MouseEventInit = {}) => {
    now += 2000;
    document.elementFromPoint = () => label;
    click(label, 0, { clientX: 50 });
    // The browser hands it on to the field.
    click(mail!, 0, { clientX: 50 });
    // What the guard finds when it looks again at the place of the first click.
    document.elementFromPoint = () => present;
    return click(target, after, { clientX: 60, ...mouse });
  };
  expect(second(remove!, remove!)).toBe(false);
  expect(second(ground!, ground!)).toBe(false);
  // Later, elsewhere, or by a key.
  expect(second(remove!, remove!, 500)).toBe(true);
  // 30 pixels from the first click at 50, where 20 are allowed.
  expect(second(remove!, remove!, 200, { clientX: 80 })).toBe(true);
  expect(second(remove!, remove!, 200, { detail: 0 })).toBe(true);
  // The first one is still there: somebody corrects himself on its neighbour.
  expect(second(label, remove!)).toBe(true);
  expect(second(mail!, remove!)).toBe(true);
});

test("a press that has slipped from one control to the next does not count as the first one", () => {
  document.body.innerHTML = `<nav><button>Today</button><button>Tomorrow</button></nav>`;
  const [today, tomorrow] = [...document.querySelectorAll("button")];
  document.elementFromPoint = () => tomorrow!;
  // The click reaches the nav while a button lies under the pointer, so it is not remembered.
  click(document.querySelector("nav")!, 0);
  expect(click(today!, 200)).toBe(true);
});

test("a key that is held does not answer the question that it has opened", () => {
  document.body.innerHTML = `<button>Yes</button><input>`;
  const press = (selector: string, repeat: boolean) => {
    const init = { key: "Enter", repeat, bubbles: true, cancelable: true };
    return document.querySelector(selector)!.dispatchEvent(new KeyboardEvent("keydown", init));
  };
  // False means that the key was held back: the repeated one on a button, but not in a field.
  expect([press("button", false), press("button", true), press("input", true)]).toEqual([
    true,
    false,
    true,
  ]);
});
