import { isEqual } from "@/base/utils/is-equal";

/**
 * Lays what somebody has made of a record over what others have made of it meanwhile: field by field,
 * and lists of ids entry by entry. Where both have changed the same value, one's own counts.
 */
export function layOver<T extends object>(present: T, before: object, after: object): T {
  const merged = { ...present };
  for (const key of Object.keys({ ...before, ...after }) as never[]) {
    merged[key] = merge(present[key], before[key], after[key]) as never;
    if (merged[key] === undefined) delete merged[key];
  }
  return merged;
}

/** Whether somebody else has changed the same texts, too: one's own would take their place. */
export function haveCollided(present: object, before: object, after: object): boolean {
  return !isEqual(layOver(present, before, after), layOver(after, before, present));
}

function merge(present: unknown, before: unknown, after: unknown): unknown {
  if (isEqual(after, before)) return present;
  if (isRecord(present) && isRecord(after)) {
    return layOver(present, isRecord(before) ? before : {}, after);
  }
  // Of a list that nobody else has touched, one's own order counts, too.
  if (!isIds(present) || !isIds(after) || isEqual(present, before)) return after;
  return mergeIds(present, isIds(before) ? before : [], after);
}

/** Whoever is there already keeps his place. */
export function mergeIds(present: string[], before: string[], after: string[]): string[] {
  return [...new Set([...without(present, without(before, after)), ...without(after, before)])];
}

export const without = (ids: string[], others: string[]) =>
  ids.filter((id) => !others.includes(id));

const isIds = (value: unknown): value is string[] =>
  Array.isArray(value) && value.every((entry) => typeof entry === "string");

/** A date is one value: nobody wants the day of one and the month of another. */
const isRecord = (value: unknown): value is object =>
  typeof value === "object" &&
  value !== null &&
  !Array.isArray(value) &&
  Object.values(value).some((part) => typeof part !== "number");
