/*
 * Runs small style sheets through keepUsed against one line of code and compares what is left as
 * text.
 */
import { expect, test } from "vitest";
import { keepUsed } from "./lean-styles";

/**
 * Its words include "text-" and "primary", so text-primary counts as put together from both; for
 * text-red-5 neither "red-5" nor "5" occurs.
 */
const CODE =
  'h("div", { class: "q-btn__content " + `text-${color}` + (ok ? " disabled" : "") }, "primary")';

test.each([
  [".q-btn{a:b}", ".q-btn{a:b}"],
  [".q-btn--flat:hover,.q-tree .q-btn{a:b}", ".q-btn--flat:hover{a:b}"],
  [".text-primary{a:b}.text-red-5{a:b}", ".text-primary{a:b}"],
  [".q-btn:not(.q-tree,.disabled) i{a:b}", ".q-btn:not(.q-tree,.disabled) i{a:b}"],
  [":is(.q-btn:not(.q-x),.q-tree:not(.q-x)){a:b}", ":is(.q-btn:not(.q-x),.q-tree:not(.q-x)){a:b}"],
  ["@media (width>9px){.q-tree{a:b}}:root{a:b}", ":root{a:b}"],
  ["@keyframes turn{0%{a:b}to{a:c}}", "@keyframes turn{0%{a:b}to{a:c}}"],
])("of the styles %s stay %s", (all, used) => {
  expect(keepUsed(all, CODE)).toBe(used);
});
