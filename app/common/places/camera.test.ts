/*
 * Checks where the camera goes for no place, one place, places far apart and places almost on the
 * same spot.
 */
import { expect, test } from "vitest";
import { cameraAt, fit, project } from "./camera";

const DESKTOP = { width: 1280, height: 800 };
const PHONE = { width: 390, height: 844 };
const at = (latitude: number, longitude: number) => ({ latitude, longitude });

test("shows all places at once, and not nearer than one can make them out", () => {
  expect(project(at(0, 0))).toEqual({ x: 0.5, y: 0.5 });

  const pair = [at(48, 9), at(52, 13)];
  // The height decides here: it allows 7 steps, the width 8. On the phone the width allows only 6.
  expect(fit(pair, DESKTOP)).toEqual(cameraAt(at(50, 11), 7));
  expect(fit(pair, PHONE)).toEqual(cameraAt(at(50, 11), 6));

  expect(fit([], DESKTOP)).toEqual(cameraAt(at(50, 10), 2));
  // A single place has no extent to measure, so the zoom is a fixed 8.
  expect(fit([at(0, 0)], DESKTOP)).toEqual(cameraAt(at(0, 0), 8));
  expect(fit([at(48, 9), at(52, 9)], DESKTOP)).toEqual(cameraAt(at(48, 9), 8));
  const doors = [at(53.5, 9.9), at(53.500001, 9.900001)];
  expect(fit(doors, DESKTOP).zoom).toBe(21);
});
