/**
 * Lays the order that somebody has given to a list over that which others have given it meanwhile: what was
 * moved or added here stands behind the same neighbour as here, and all else where it is by now. Entries that
 * only one of the two still has are there, too.
 */
export function mergeOrder<T>(
  present: readonly T[],
  before: readonly T[],
  after: readonly T[],
): T[] {
  const moved = findMoved(before, after);
  const ids = present.filter((id) => !moved.has(id));
  const [there, here] = [new Set(ids), new Set(after)];
  let place = 0;
  for (const id of after) {
    if (there.has(id)) place = ids.indexOf(id) + 1;
    else {
      while (place < ids.length && !here.has(ids[place]!)) place++;
      ids.splice(place++, 0, id);
    }
  }
  return ids;
}

interface Row<T> {
  last: T;
  place: number;
  rest?: Row<T>;
}

/** As few as can be: the longest row of those that still follow each other has stayed. */
function findMoved<T>(before: readonly T[], after: readonly T[]): Set<T> {
  const places = new Map(before.map((id, place) => [id, place]));
  const common = after.filter((id) => places.has(id));
  /** By their length, the rows that end furthest ahead. */
  const rows: Row<T>[] = [];
  for (const last of common) {
    const place = places.get(last)!;
    const length = rows.findLastIndex((row) => row.place < place) + 1;
    rows[length] = { last, place, rest: rows[length - 1] };
  }
  const moved = new Set(common);
  for (let row = rows.at(-1); row; row = row.rest) moved.delete(row.last);
  return moved;
}
