import { expect, test } from "vitest";
import { RowPages } from "./row-pages";

const range = (from: number, to: number) =>
  Array.from({ length: to - from + 1 }, (_, index) => ({ key: String(from + index) }));

test("rows stay on their page, whatever comes above or below or goes", () => {
  const pages = new RowPages();
  const split = (rows: { key: string }[]) =>
    pages.split(rows).map(({ number, rows }) => [number, rows[0]!.key, rows.length]);

  expect(split(range(100, 109))).toEqual([[0, "100", 10]]);
  // New ones fill the last page, then begin another one.
  expect(split(range(100, 130))).toEqual([
    [0, "100", 25],
    [1, "125", 6],
  ]);
  // Older ones come together, one after the other.
  pages.begin(range(75, 99).map(({ key }) => key));
  const older = [
    [2, "75", 1],
    [0, "100", 25],
    [1, "125", 6],
  ];
  expect(split([...range(75, 75), ...range(100, 130)])).toEqual(older);
  older[0]![2] = 25;
  expect(split(range(75, 130))).toEqual(older);
  // The first ones go.
  expect(split(range(110, 130))).toEqual([
    [0, "110", 15],
    [1, "125", 6],
  ]);
  // One takes its place among older ones.
  expect(split([...range(110, 111), ...range(130, 130), ...range(112, 129)])[0]).toEqual([
    0,
    "110",
    2,
  ]);
});
