/*
 * Runs typed addresses through suggestAddress and compares the result with the address that was
 * meant.
 */
import { expect, test } from "vitest";
import { suggestAddress } from "./mail-suggestion";

// Undefined means no proposal: "corp.dev" stays as it is because only com, net and org are
// proposed as endings.
test.each([
  ["ann@gmial.com", "ann@gmail.com"],
  ["ann@gmail.con", "ann@gmail.com"],
  ["Ann@GMAL.com", "Ann@gmail.com"],
  ["ann@hotmial.fr", "ann@hotmail.fr"],
  ["ann@corp.cmo", "ann@corp.com"],
  ["ann@gmail.com", undefined],
  ["ann@gmx.net", undefined],
  ["ann@mail.ru", undefined],
  ["ann@ymail.com", undefined],
  ["ann@corp.example", undefined],
  ["ann@firma.pl", undefined],
  ["ann@corp.dev", undefined],
  ["ann@mail.corp.com", undefined],
  ["ann@", undefined],
  ["ann", undefined],
  ["+49 170 1234567", undefined],
])("%s: %s", (typed, meant) => {
  expect(suggestAddress(typed)).toBe(meant);
});
