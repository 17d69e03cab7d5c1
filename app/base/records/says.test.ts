/*
 * Holds parts of a change, as somebody might send them, against one stored record, and pins which
 * differences are let pass.
 */
import { expect, test } from "vitest";
import { says } from "./says";

const stored = {
  id: "t1",
  title: "Gate 4",
  dueDate: "2026-05-01T08:00:00Z",
  tagIds: ["a", "b"],
  dates: [{ id: "d1", date: { year: 2026, month: 4 } }],
  priority: 1,
};

// Fields that were not sent are not compared. Empty text, false, an empty list and an empty object
// match a field the record lacks, but one tag against two fails by length.
test.each([
  { sent: { title: "Gate 4", description: undefined, tagIds: ["a", "b"] }, isSame: true },
  {
    sent: { dueDate: "2026-05-01T08:00:00.000Z", dates: [{ date: { year: 2026 } }] },
    isSame: true,
  },
  { sent: { description: "", important: false, attachmentIds: [], reminder: {} }, isSame: true },
  { sent: { title: "Gate 5" }, isSame: false },
  { sent: { description: "Today" }, isSame: false },
  { sent: { dueDate: "2026-05-01T09:00:00.000Z" }, isSame: false },
  { sent: { tagIds: ["a"] }, isSame: false },
  { sent: { attachmentIds: ["d1"] }, isSame: false },
  { sent: { dates: [{ date: { year: 2027 } }] }, isSame: false },
  { sent: { priority: 2 }, isSame: false },
])("a record says $sent: $isSame", ({ sent, isSame }) => {
  expect(says(stored, sent)).toBe(isSame);
});
