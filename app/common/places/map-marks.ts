import { type Point, type Position, project, worldSize } from "./camera";

/** A place on a map. */
export interface MapPin extends Position {
  id: string;
  name: string;
  color: string;
  /** One letter. */
  label?: string;
}

/** What the map draws at one spot: a pin or, where several would cover each other, their number. */
export interface MapMark extends Point {
  pins: MapPin[];
}

/** In pixels: as large as a pin. */
const REACH = 40;

/** Gathers pins that lie so near to each other that nobody could tap one of them. The chosen one stands alone. */
export function marksFor(pins: readonly MapPin[], zoom: number, chosen?: string): MapMark[] {
  const cell = REACH / worldSize(zoom);
  const cells = new Map<string, MapMark[]>();
  const marks: MapMark[] = [];
  for (const pin of pins) {
    const point = project(pin);
    if (pin.id === chosen) {
      marks.push({ ...point, pins: [pin] });
      continue;
    }
    const [column, row] = [Math.floor(point.x / cell), Math.floor(point.y / cell)];
    const near = [-1, 0, 1]
      .flatMap((right) => [-1, 0, 1].map((down) => `${column + right} ${row + down}`))
      .flatMap((key) => cells.get(key) ?? [])
      .find(({ x, y }) => Math.hypot(x - point.x, y - point.y) < cell);
    if (near) {
      near.pins.push(pin);
      continue;
    }
    const mark = { ...point, pins: [pin] };
    marks.push(mark);
    const key = `${column} ${row}`;
    cells.set(key, [...(cells.get(key) ?? []), mark]);
  }
  return marks;
}
