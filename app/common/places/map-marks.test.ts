/*
 * Checks how pins gather into marks at several zooms, and that the chosen pin stays out of it.
 */
import { expect, test } from "vitest";
import { type MapPin, marksFor } from "./map-marks";

const pin = (id: string, latitude: number, longitude: number): MapPin => ({
  id,
  name: id,
  color: "#000000",
  latitude,
  longitude,
});

test("pins that would cover each other are drawn as one, until somebody comes nearer", () => {
  const pins = [
    pin("gate 1", 53.53, 9.96),
    pin("gate 2", 53.531, 9.961),
    pin("Paris", 48.86, 2.35),
  ];
  const idsAt = (zoom: number, chosen?: string) =>
    marksFor(pins, zoom, chosen).map((mark) => mark.pins.map(({ id }) => id).join(", "));
  // At zoom 2 the world is 1024 pixels wide and Paris lies about 30 pixels from the gates, within
  // the reach of 40.
  expect(idsAt(2)).toEqual(["gate 1, gate 2, Paris"]);
  expect(idsAt(8)).toEqual(["gate 1, gate 2", "Paris"]);
  // By now the gates are some 365 pixels apart.
  expect(idsAt(18)).toEqual(["gate 1", "gate 2", "Paris"]);
  expect(idsAt(2, "gate 1")).toEqual(["gate 1", "gate 2, Paris"]);
});
