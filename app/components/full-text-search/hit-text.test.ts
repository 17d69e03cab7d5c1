/*
 * Mounts the component on a detached element and checks what it marks, with the text itself
 * unchanged.
 */
import { expect, test } from "vitest";
import { createApp } from "vue";
import HitText from "./hit-text.vue";

test.each([
  { words: "Gate salt ", marked: ["Salt", "gate"] },
  { words: "sal salt", marked: ["Salt"] },
  { words: "2 (", marked: ["2", "("] },
  { words: " ", marked: [] },
])("looking for '$words' marks $marked", ({ words, marked }) => {
  const place = document.createElement("div");
  const text = "Salt for gate 2 (today)";
  createApp(HitText, { text, words }).mount(place);
  // Marks follow the text, not the search: "Gate salt " gives "Salt", then "gate".
  expect([...place.querySelectorAll("mark")].map((mark) => mark.textContent)).toEqual(marked);
  expect(place.textContent).toBe(text);
});
