/*
 * Takes `URL.canParse` away and checks the answers of the replacement, with and without a base.
 */
import { afterAll, expect, test } from "vitest";
import { addMissingFunctions } from "./add-missing-functions";

const { canParse } = URL;
afterAll(() => void Object.assign(URL, { canParse }));

test("a browser that can't tell addresses from other texts learns it", () => {
  // `??=` fills only a missing function; otherwise the built-in one would be tested.
  Object.assign(URL, { canParse: undefined });
  addMissingFunctions();
  // A space in the path is escaped; without a scheme or host, parsing throws.
  const said = ["https://corvane.example/a b", "corvane.example", "https://"].map((address) =>
    URL.canParse(address),
  );
  expect(said).toEqual([true, false, false]);
  expect(URL.canParse("news", "https://corvane.example")).toBe(true);
});
