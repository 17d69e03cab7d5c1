import { isEqual } from "@/base/utils/is-equal";
import { omit } from "@/base/utils/omit";
import { mergeOrder } from "./merge-order";

type Fields = Partial<Record<string, unknown>>;

/**
 * What tells the entries of lists apart: those of maps and calendars have the id of their type, too. The last
 * three serve until the back end has given one.
 */
export const IDS = [
  "id",
  "entryId",
  "typeId",
  "customFieldId",
  "multiSelectAttributeId",
  "relativeMinutesBefore",
  "hours",
  "tempId",
  "tempIdUntilEntityWasSaved",
  "notPersistedClientId",
];

/** Numbers by which the entries of some lists know their place. */
const PLACES = ["index", "position"];

/**
 * Rules on people are one value: half of one's own with half of somebody else's could let in more than
 * either meant.
 */
const RULE = /Protection$|^(userV|v)isibility$/;

/**
 * Lays what somebody has made of a record over what others have made of it meanwhile: field by field,
 * and lists entry by entry. Where both have changed the same value, one's own counts.
 */
export function layOver<T extends object>(present: T, before: object, after: object): T {
  const merged = { ...present };
  for (const key of Object.keys({ ...before, ...after }) as never[]) {
    const isOwn = RULE.test(key) && !isEqual(after[key], before[key]);
    merged[key] = isOwn ? after[key] : (merge(present[key], before[key], after[key]) as never);
    if (merged[key] === undefined) delete merged[key];
  }
  return merged;
}

function merge(present: unknown, before: unknown, after: unknown): unknown {
  if (isEqual(after, before)) return present;
  if (hasFields(present) && hasFields(after)) {
    return layOver(present, hasFields(before) ? before : {}, after);
  }
  // Without its list, a record has lost what stood in it here, and nothing that others have added.
  const own = after === undefined && hasIds(before) ? [] : after;
  const old = before ?? [];
  if (!hasIds(present) || !hasIds(old) || !hasIds(own) || isEqual(present, before)) return after;
  return mergeLists(present, old, own);
}

/** Entry by entry. Of their order, only what was moved here changes. */
export function mergeLists<T>(present: T[], before: T[], after: T[]): T[] {
  const [theirs, old, own] = [byId(present), byId(before), byId(after)];
  const ids = mergeOrder([...theirs.keys()], [...old.keys()], [...own.keys()]);
  const merged = ids.map((id) => merge(theirs.get(id), old.get(id), own.get(id)));
  return numbered(merged.filter(Boolean), present[0] ?? after[0]) as T[];
}

/** Without their places: whoever moves one entry has not changed those behind it. */
function byId(list: readonly unknown[]): Map<string, unknown> {
  return new Map(list.map((entry) => [idOf(entry)!, withoutPlace(entry)]));
}

export const withoutPlace = (entry: unknown) =>
  typeof entry === "string" ? entry : omit(entry as Fields, ...PLACES);

function numbered(list: unknown[], first: unknown): unknown[] {
  const fields = { ...(first as Fields) };
  const name = PLACES.find((place) => typeof fields[place] === "number");
  if (!name) return list;
  return list.map((entry, index) => ({
    ...(entry as Fields),
    [name]: Number(fields[name]) + index,
  }));
}

const hasIds = (list: unknown): list is unknown[] =>
  Array.isArray(list) && list.every((entry) => idOf(entry) !== undefined);

export function idOf(entry: unknown): string | undefined {
  if (typeof entry === "string") return entry;
  const fields = { ...(entry as Fields) };
  const name = IDS.find((id) => fields[id] != null);
  return name && `${name} ${fields[name]}`;
}

/** A date is one value: nobody wants the day of one and the month of another. */
const hasFields = (value: unknown): value is object =>
  typeof value === "object" &&
  value !== null &&
  !Array.isArray(value) &&
  Object.values(value).some((part) => typeof part !== "number");
