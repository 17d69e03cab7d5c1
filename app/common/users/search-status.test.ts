/*
 * Mounts the search status on a detached element and reads its text and spinners back. The tests
 * fix how the count is worded, and from which lengths the hints are repeated at the end.
 */
import { expect, test } from "vitest";
import { createApp } from "vue";
import SearchStatus from "./search-status.vue";

const people = (number: number) => Array.from({ length: number }, (_, index) => `u${index}`);

function show(
  listed: number,
  more: { fullCount: number; moreHitsAvailable?: boolean },
  props = {},
) {
  const place = document.createElement("div");
  const result = { userIds: people(listed), moreHitsAvailable: false, ...more };
  const all = { title: "User", outOf: "out of", isSearching: false, hasFailed: false, result };
  createApp(SearchStatus, { ...all, ...props }).mount(place);
  return place;
}

// The full count is named only where it exceeds the number listed: 4 of 29 shows both, while 5
// listed against a full count of 4 shows just 5.
test.each([
  { listed: 4, fullCount: 29, number: "(4\u200Aout of\u200A29)" },
  { listed: 4, fullCount: 4, number: "(4)" },
  { listed: 5, fullCount: 4, number: "(5)" },
])("$listed people of $fullCount are counted as $number", ({ listed, fullCount, number }) => {
  expect(show(listed, { fullCount }).querySelector("small")?.textContent).toBe(number);
});

test("a long list says at its end, too, that there are more, or that the search goes on", () => {
  const more = "userdirectory.search.label.more_results_available";
  // A text that occurs twice splits the content into three pieces, so one less is the count.
  const times = (place: Element, text: string) => place.textContent!.split(text).length - 1;
  expect(times(show(20, { fullCount: 57, moreHitsAvailable: true }), more)).toBe(1);
  expect(times(show(40, { fullCount: 57, moreHitsAvailable: true }), more)).toBe(2);
  // What was not loaded can't be counted.
  expect(times(show(0, { fullCount: 0, moreHitsAvailable: true }), more)).toBe(1);
  const signs = (listed: number) =>
    show(listed, { fullCount: listed }, { isSearching: true }).querySelectorAll(".q-spinner")
      .length;
  // The second spinner comes with the sixth person.
  expect([signs(5), signs(6)]).toEqual([1, 2]);
});
