/*
 * Gives `mergeOrder` three orders of ids, one character each: what others made of `abcde`, `abcde`
 * itself and one's own.
 */
import { expect, test } from "vitest";
import { mergeOrder } from "./merge-order";

// Merging orders drops nothing: in the last case `b` and `c` are each missing on one side, and
// both come out. `mergeLists` leaves out removed entries afterwards, when their merged value is
// undefined.
test.each([
  { what: "two move two", mine: "cabde", theirs: "abced", merged: "cabed" },
  { what: "two move the same one", mine: "eabcd", theirs: "abecd", merged: "eabcd" },
  {
    what: "what was moved behind another one goes with it",
    mine: "aebcd",
    theirs: "bcdea",
    merged: "bcdae",
  },
  { what: "who moves none doesn't decide", mine: "abcde", theirs: "edcba", merged: "edcba" },
  { what: "who turns all round does", mine: "edcba", theirs: "abcde", merged: "edcba" },
  {
    what: "what others have added stays with its neighbour",
    mine: "bacde",
    theirs: "abxcde",
    merged: "baxcde",
  },
  { what: "both add one at one place", mine: "ab1cde", theirs: "abxcde", merged: "abx1cde" },
  { what: "what only one of them has removed", mine: "acde", theirs: "abde", merged: "abcde" },
])("$what", ({ mine, theirs, merged }) => {
  expect(mergeOrder([...theirs], [..."abcde"], [...mine]).join("")).toBe(merged);
});
