/*
 * Follows a panel 300 pixels high, of which 120 show when it is collapsed, through taps, moves and
 * drags. Offsets count downwards: 0 shows all, 180 is collapsed, 300 is put away.
 */
import { expect, test } from "vitest";
import { PullUp, type PullUpBehavior, type PullUpState } from "./pull-up";

const panel = (state: PullUpState = "COLLAPSED") => {
  const made = new PullUp({ full: 300, collapsed: 120 });
  made.move(state, state);
  return made;
};

test.each<[PullUpBehavior, boolean, PullUpState[]]>([
  ["HIDE", false, ["COLLAPSED", "MINIMIZED", "COLLAPSED"]],
  ["HIDE", true, ["COLLAPSED", "MINIMIZED", "EXPANDED_MEDIUM", "MINIMIZED"]],
  ["EXPAND", false, ["COLLAPSED", "EXPANDED", "MINIMIZED", "EXPANDED"]],
])("taps with %s, date chosen: %s", (behavior, isDateSelected, states) => {
  const pulled = panel();
  // Without its first entry the list is shifted by one, so `index` points at the state before.
  for (const [index, state] of states.slice(1).entries()) {
    const before = states[index]!;
    expect(pulled.move(pulled.tap(before, behavior, isDateSelected), before)).toBe(state);
  }
});

test("what was put away comes back by a tap, and by nothing else", () => {
  const pulled = panel("MINIMIZED");
  expect(pulled.move("EXPANDED_MEDIUM", "MINIMIZED")).toBe("MINIMIZED");
  expect(pulled.offset).toBe(300);
  const collapsed = panel();
  // An offset of 180 is not above 300 - 120, so `move` returns early and leaves the panel as it
  // stands.
  expect(collapsed.move("EXPANDED_MEDIUM", "COLLAPSED")).toBe("EXPANDED_MEDIUM");
  expect([collapsed.offset, collapsed.fitsContent]).toEqual([180, false]);
});

test("a drag ends at the edges, and the next one begins where it ended", () => {
  const pulled = panel();
  pulled.dragStart(300);
  pulled.drag(-500);
  expect(pulled.offset).toBe(0);
  // Counts from the start of the drag, not from the last move: 180 - 80 = 100, where the next drag
  // begins.
  pulled.drag(-80.4);
  pulled.dragEnd();
  pulled.dragStart(300);
  pulled.drag(20);
  expect(pulled.offset).toBe(120);
  pulled.drag(500);
  expect(pulled.offset).toBe(300);

  // Now the panel fits its content, so the drag starts from the height given: 300 - 130 = 170, and
  // 10 more make 180.
  pulled.move("EXPANDED_MEDIUM", "COLLAPSED");
  pulled.dragStart(130);
  pulled.drag(10);
  expect(pulled.offset).toBe(180);
});
