/*
 * Checks how phoneBookLines breaks sorted people into lines, with two columns and with one.
 */
import { expect, test } from "vitest";
import { phoneBookLines } from "./phone-book-lines";

test("each letter begins a line and stands beside its first names only", () => {
  const letterOf = (userId: string) => userId.charAt(0);
  // Writes a line as letter, colon and ids, so ":A3" is a line that continues the letter above it.
  const write = (columns: number) =>
    phoneBookLines(["A1", "A2", "A3", "B1", "C1", "C2"], letterOf, columns).map(
      ({ letter, userIds }) => `${letter}:${userIds}`,
    );
  expect(write(2)).toEqual(["A:A1,A2", ":A3", "B:B1", "C:C1,C2"]);
  expect(write(1)).toEqual(["A:A1", ":A2", ":A3", "B:B1", "C:C1", ":C2"]);
});
