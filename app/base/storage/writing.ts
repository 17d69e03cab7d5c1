import { generateUuid } from "@/base/utils/generate-uuid";
import { timesOfItems, writeLocalItem } from "./local-items";
import { emptyMap, isRecord, type PlainRecord } from "./noted";
import { inSignIn, signInId, signInToken } from "./sign-in-entries";
import { StoreWriter } from "./store-writer";
import { entryKinds, isOfDevice, listenToEntries, storedData } from "./stored-entry";
import { asText, fromText, partOf, partsOf } from "./stored-texts";

/** Of the form in which things are cached. What another version of the app has cached is loaded again. */
const FORMAT = 1;
export const inCache = (place: string) => inSignIn(`${FORMAT}/${place}`);

/** What a person has typed or chosen: small, and never behind what can be loaded again. */
export const kept = new StoreWriter("items", {
  keyOf: (name) => (isOfDevice(name) ? name : inSignIn(name)),
  compose(name, { isWhole, items }, stored) {
    const present = storedData[name];
    const isInParts = !isWhole && isRecord(present) && isRecord(stored?.value);
    const value = isInParts ? withItems(stored.value, present, items) : present;
    if (!isOfDevice(name)) return value === undefined ? undefined : { value };
    const time = timesOfItems.get(name) ?? 0;
    if (!stored?.time || stored.time <= time) return { value, time };
    // A window that was asleep must not bring back what another one has changed since.
    return isInParts ? { value, time: stored.time } : stored;
  },
});

export const cached = new StoreWriter("cache", {
  keyOf: inCache,
  compose(place, { isWhole, items }, stored) {
    const [name, part] = place.split("/") as [string, string?];
    const present = storedData[name];
    if (part === undefined) return present === undefined ? undefined : asText(present);
    const merged = withItems(isWhole ? undefined : fromText(stored), present, items);
    return Object.keys(merged).length > 0 ? asText(merged) : undefined;
  },
});

listenToEntries((name, item) => {
  // Before the token: other windows begin anew as soon as they hear of that.
  if (name === signInToken.name && signInToken.value) signInId.value ??= generateUuid();
  const kind = entryKinds.get(name) ?? "device";
  if (kind === "cached") cached.note(name);
  else if (kind === "cached map") noteItems(name, item);
  else {
    if (kind === "device") writeLocalItem(name, storedData[name]);
    // In a list, no item has a place of its own.
    kept.note(name, Array.isArray(storedData[name]) ? undefined : item);
  }
});

function noteItems(map: string, item?: string): void {
  if (item !== undefined) return cached.note(partOf(map, item), item);
  for (const part of partsOf(map)) cached.note(part);
  for (const id of Object.keys(storedData[map] ?? {})) cached.note(partOf(map, id), id);
}

/** The stored items, with those that have changed here as they are here. */
function withItems(stored: unknown, present: unknown, changed: Set<string>): PlainRecord {
  const items = Object.assign(emptyMap(), stored);
  for (const id of changed) {
    const item = (present as PlainRecord | undefined)?.[id];
    if (item === undefined) delete items[id];
    else items[id] = item;
  }
  return items;
}
