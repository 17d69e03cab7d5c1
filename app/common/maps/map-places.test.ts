/*
 * Checks how placesOf turns stored entries into places: which language each value comes from,
 * which links are kept, and what happens to unknown types, missing positions and shared spots.
 */
import { expect, test } from "vitest";
import { placesOf } from "./map-places";
import type { MapEntryInfo } from "./map-record";

const TYPES = [{ typeId: "t1", color: "#2f77a8", names: { de: "Tor", en: "Gate" } }];

/**
 * Reads a single entry and takes the first place, which is undefined if the entry was left out.
 */
function place(infos: Record<string, Partial<MapEntryInfo>>, typeId = "t1") {
  const entry = { entryId: "e1", typeId, infos: infos as Record<string, MapEntryInfo> };
  return placesOf({ types: TYPES, entries: [entry] })[0];
}

test("reads each text and the position in the first language that has them", () => {
  // The English address is empty and the English position missing, so both come from German. The
  // latitude "0" is text and still counts as a position.
  expect(
    place({
      en: { title: "Gate 4", address: "" },
      de: { title: "Tor 4", address: "Am Nordkai 4", latitude: "0", longitude: 9.96 },
    }),
  ).toMatchObject({
    name: "Gate 4",
    address: "Am Nordkai 4",
    latitude: 0,
    longitude: 9.96,
    type: "Gate",
    label: "G",
  });
  // No type has the id "gone", so the colour falls back to grey and there is no name to take a
  // label from.
  const somewhere = { title: "?", address: "", latitude: 1, longitude: 1 };
  expect(place({ en: somewhere }, "gone")).toMatchObject({ color: "#888888", label: undefined });
  expect(place({ en: { title: "Nowhere", address: "?" } })).toBeUndefined();
});

test.each([
  ["corvane.example/gates", "https://corvane.example/gates"],
  ["corvane.example:8080", "https://corvane.example:8080"],
  ["http://corvane.example", "http://corvane.example"],
  ["javascript:alert(1)", undefined],
  ["", undefined],
])("the link %s leads to %s", (link, address) => {
  const shown = place({ en: { title: "Gate", address: "", latitude: 1, longitude: 1, link } });
  expect(shown!.link).toBe(address);
});

test("places at one spot stand beside each other", () => {
  const infos = { en: { title: "Gate", address: "", latitude: 53, longitude: 9 } };
  const entries = ["a", "b"].map((entryId) => ({ entryId, infos }));
  const [one, other] = placesOf({ types: [], entries });
  expect(one!.longitude).toBe(9);
  // The second place is moved by 0.00003 degrees, from 9 to about 9.00003.
  expect(other!.longitude).toBeGreaterThan(9);
});
