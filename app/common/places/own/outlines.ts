import { feature } from "topojson-client";
import type { GeometryCollection, Topology } from "topojson-specification";
import atlas from "world-atlas/countries-50m.json";
import { type Point, project } from "../camera";

/** One piece of land, in the square of the world. */
export interface Outline {
  path: Path2D;
  from: Point;
  to: Point;
}

/** All land of the world, by countries. */
export function makeOutlines(): Outline[] {
  const world = atlas as unknown as Topology<{ countries: GeometryCollection }>;
  return feature(world, world.objects.countries).features.flatMap(({ geometry }) => {
    if (geometry.type === "Polygon") return outlineOf(geometry.coordinates);
    return geometry.type === "MultiPolygon" ? geometry.coordinates.map(outlineOf) : [];
  });
}

function outlineOf(rings: number[][][]): Outline {
  const path = new Path2D();
  const from = { x: 1, y: 1 };
  const to = { x: 0, y: 0 };
  for (const ring of rings) {
    let turns = 0;
    ring.forEach(([longitude = 0, latitude = 0], index) => {
      // Land that reaches over the last meridian goes on there, and not on the other side of the world.
      const step = longitude - (ring[index - 1]?.[0] ?? longitude);
      if (Math.abs(step) > 180 && Math.abs(latitude) < 85) turns -= Math.sign(step);
      const { x, y } = project({ latitude, longitude: longitude + 360 * turns });
      if (index) path.lineTo(x, y);
      else path.moveTo(x, y);
      from.x = Math.min(from.x, x);
      from.y = Math.min(from.y, y);
      to.x = Math.max(to.x, x);
      to.y = Math.max(to.y, y);
    });
    path.closePath();
  }
  return { path, from, to };
}
