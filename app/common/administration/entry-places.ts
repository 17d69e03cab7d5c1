import { mergeOrder } from "@/base/records/merge-order";
import type { AdminList, WithOthers } from "./admin-list";

type Id = string | number;

/** The entries of a list in their order, each with the one below which it stands. */
export type Places = Map<Id, Id | undefined>;

export function placesOf<T extends object>(
  entries: readonly WithOthers<T>[],
  { idOf }: Pick<AdminList<T>, "idOf">,
): Places {
  const places: Places = new Map();
  for (const entry of entries) {
    places.set(idOf(entry), undefined);
    for (const one of entry.below ?? []) places.set(idOf(one), idOf(entry));
  }
  return places;
}

/** Moves only what was moved here: others may have put the entries into another order meanwhile. */
export function moveEntries<T extends object>(
  present: readonly WithOthers<T>[],
  before: Places,
  after: Places,
  list: Pick<AdminList<T>, "idOf">,
): WithOthers<T>[] {
  const places = placesOf(present, list);
  for (const [id, above] of after) {
    // There are two levels, and no more.
    const isPlace = above !== undefined && places.has(above) && places.get(above) === undefined;
    const isFree = ![...places.values()].includes(id);
    if (above !== before.get(id) && isPlace && isFree) places.set(id, above);
  }
  const entries = new Map(
    present.flatMap((entry) => [entry, ...(entry.below ?? [])]).map((one) => [list.idOf(one), one]),
  );
  const order = mergeOrder([...places.keys()], [...before.keys()], [...after.keys()]);
  const below = (above?: Id): WithOthers<T>[] =>
    order.filter((id) => entries.has(id) && places.get(id) === above).map((id) => entries.get(id)!);
  return below().map((entry) => {
    const others = below(list.idOf(entry));
    return entry.below || others.length > 0 ? { ...entry, below: others } : entry;
  });
}
