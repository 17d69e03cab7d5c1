/*
 * Checks the grid and the least width that follow from text lengths, at half a rem a letter plus
 * 1.5.
 */
import { expect, test } from "vitest";
import { widthsOf } from "./column-widths";
import type { TableColumn } from "./table-column";

const COLUMNS: TableColumn<string>[] = [
  { id: "new", title: "○", kind: "sign", widest: "nouveau" },
  { id: "file", title: "File", kind: "name", value: (name) => name },
  { id: "place", title: "Place", value: () => "Hamburg" },
];

test("words are whole where there is room for them, and a table gets no wider by that", () => {
  const rows = ["payslip_2026_december_0017.pdf"];
  // The name has 30 letters: 9.5rem at least, 16.5 as a whole word. Beyond the least sum of 21.5,
  // a room of 60 can spare the missing 7, one of 25 has only 3.5.
  const [wide, narrow] = [60, 25].map((room) => widthsOf(COLUMNS, rows, room));
  expect(wide!.grid).toBe("5rem minmax(16.5rem, 30fr) minmax(7rem, 7fr)");
  expect(narrow!.grid).toBe("5rem minmax(9.5rem, 30fr) minmax(7rem, 7fr)");
  expect([wide!.least, narrow!.least]).toEqual([21.5, 21.5]);
});

test("a date stays in one line where there is room for it", () => {
  const sent: TableColumn<string> = { id: "sent", title: "Sent", value: (date) => date };
  const sorted = { ...sent, sortedBy: Date.parse };
  // Without sortedBy the longest word counts, 5 letters; with it all 19 do: 1.5 + 9.5 = 11.
  const widths = [sent, sorted].map((column) => widthsOf([column], ["2026-12-26 10:04 AM"], 60));
  expect(widths.map(({ grid }) => grid)).toEqual(["minmax(9.5rem, 19fr)", "minmax(11rem, 19fr)"]);
});
