/** Where somebody looks on a map: the middle, in a square that holds the world, and how near. */
export interface Camera extends Point {
  /** One step nearer shows everything twice as large. */
  zoom: number;
}

export interface Point {
  x: number;
  y: number;
}

/** In degrees. */
export interface Position {
  latitude: number;
  longitude: number;
}

export interface Size {
  width: number;
  height: number;
}

const NEAREST = 21;
const FARTHEST = 2;
const TILE = 256;

/** How many pixels the world is wide. */
export const worldSize = (zoom: number) => TILE * 2 ** zoom;

/** Where a position lies in the square of the world, from 0 to 1. */
export function project({ latitude, longitude }: Position): Point {
  return { x: longitude / 360 + 0.5, y: 0.5 - northing(latitude) / 2 };
}

export function cameraAt(position: Position, zoom: number): Camera {
  return { ...project(position), zoom };
}

/** The same camera, with the world around it. */
export function keepInWorld({ x, y, zoom }: Camera): Camera {
  return { x: limit(x, 0, 1), y: limit(y, 0, 1), zoom: limit(zoom, FARTHEST, NEAREST) };
}

/** Shows all positions, on the most of a screen that is not wider than a page. */
export function fit(positions: readonly Position[], screen: Size): Camera {
  if (positions.length === 0) return cameraAt({ latitude: 50, longitude: 10 }, 2);
  const latitudes = positions.map(({ latitude }) => latitude);
  const longitudes = positions.map(({ longitude }) => longitude);
  const [south, north] = [Math.min(...latitudes), Math.max(...latitudes)];
  const [west, east] = [Math.min(...longitudes), Math.max(...longitudes)];
  if (south === north || west === east) return cameraAt({ latitude: south, longitude: east }, 8);

  const steps = (pixels: number, share: number) => Math.floor(Math.log2(pixels / TILE / share));
  const middle = { latitude: (south + north) / 2, longitude: (west + east) / 2 };
  const zoom = Math.min(
    steps(0.8 * screen.height, (northing(north) - northing(south)) / 2),
    steps(0.8 * Math.min(1100, screen.width), (east - west) / 360),
    NEAREST,
  );
  return cameraAt(middle, zoom);
}

const EQUATOR = 40_075_016;

/** What part of the width of the world a distance in metres takes on maps at a latitude. */
export function shareOfWorld(meters: number, latitude: number): number {
  return meters / (EQUATOR * Math.cos((latitude * Math.PI) / 180));
}

/** The nearest step at which a distance still fits. */
export function zoomFor(meters: number, latitude: number, pixels: number): number {
  return Math.log2((0.9 * pixels) / TILE / shareOfWorld(meters, latitude));
}

/** How far north of the equator maps draw a latitude, from -1 to 1. */
function northing(latitude: number): number {
  const sine = Math.sin((latitude * Math.PI) / 180);
  return limit(Math.log((1 + sine) / (1 - sine)) / 2 / Math.PI, -1, 1);
}

const limit = (value: number, least: number, most: number) =>
  Math.min(most, Math.max(least, value));
