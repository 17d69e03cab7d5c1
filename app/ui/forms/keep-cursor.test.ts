/*
 * Checks where the cursor lands when a text is rewritten; the bar marks it.
 */
import { expect, test } from "vitest";
import { placeIn } from "./keep-cursor";

// In "+49 17123|5678" four digits stand behind the cursor, so it goes before the last four.
test.each([
  ["+49 171 2|35678", "+49 171 2|35678"],
  ["+49 171 2|345678", "+49 171 2|345678"],
  ["+49 17123|5678", "+49 171 23|5678"],
  ["0171 2|35678", "+49 171 2|35678"],
  ["+49 171|2345678", "+49 171| 2345678"],
  ["|171 2345678", "+|49 171 2345678"],
  ["0171 2345678|", "+49 171 2345678|"],
  ["anna@corp.example |", "anna@corp.example|"],
])("the cursor of %j stands in %j", (former, written) => {
  const place = placeIn(written.replace("|", ""), former.replace("|", ""), former.indexOf("|"));
  expect(place).toBe(written.indexOf("|"));
});
