/*
 * Cuts small texts down to 20 characters and 3 lines; `cut` is undefined where the html must come
 * back unchanged.
 */
import { expect, test } from "vitest";
import { truncate } from "./truncate";

const picture = '<img src="a.png">';

test.each([
  { what: "a text that fits", html: "<p>Gate 2 is shut</p>", cut: undefined },
  {
    what: "between words",
    html: "<p>Gate 2 is <b>shut until nine</b></p><p>Why?</p>",
    cut: "<p>Gate 2 is <b>shut until</b></p>",
  },
  {
    what: "whole signs of one long word",
    html: `<p>a${"😄".repeat(15)}</p>`,
    cut: `<p>a${"😄".repeat(9)}</p>`,
  },
  {
    what: "after so many lines",
    html: "<ul><li>a</li>\n<li>b<br>c</li><li>d</li><li>e</li></ul>",
    cut: "<ul><li>a</li>\n<li>b<br>c</li></ul>",
  },
  { what: "lines of plain text", html: "a\nb\nc\nd", cut: "a\nb\nc" },
  {
    what: "a picture that is too much",
    html: `<p>Look:</p><p>${picture}</p>`,
    cut: "<p>Look:</p>",
  },
])("$what", ({ html, cut }) => {
  // `Gate 2 is ` takes 10 of the 20 characters, which leaves 10 for `shut until`. A smiley has
  // length 2, so `a` and nine of them make 19 and a tenth would make 21. A picture counts as 200.
  const budget = { characters: 20, lines: 3 };
  expect(truncate(html, budget)).toEqual({ html: cut ?? html, isCut: cut !== undefined });
});
