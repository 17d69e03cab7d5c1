import { generateUuid } from "@/base/utils/generate-uuid";
import { timesOfItems, writeLocalItem } from "./local-items";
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
  compose(name, change, stored) {
    const present = storedData[name];
    const value = change.merge(stored?.value, present);
    if (!isOfDevice(name)) return value === undefined ? undefined : { value };
    const time = timesOfItems.get(name) ?? 0;
    if (!stored?.time || stored.time <= time) return { value, time };
    // A window that was asleep must not bring back what another one has changed since.
    return value === present ? stored : { value, time: stored.time };
  },
});

export const cached = new StoreWriter("cache", {
  keyOf: inCache,
  compose(place, change, stored) {
    const [name, part] = place.split("/") as [string, string?];
    const present = storedData[name];
    if (part === undefined) return present === undefined ? undefined : asText(present);
    const merged = change.mergeItems(fromText(stored), present);
    return Object.keys(merged).length > 0 ? asText(merged) : undefined;
  },
});

listenToEntries(([name, ...path]) => {
  // Before the token: other windows begin anew as soon as they hear of that.
  if (name === signInToken.name && signInToken.value) signInId.value ??= generateUuid();
  const kind = entryKinds.get(name) ?? "device";
  if (kind === "cached") cached.note(name);
  else if (kind === "cached map") noteItems(name, path);
  else {
    if (kind === "device") writeLocalItem(name, storedData[name]);
    kept.note(name, ...path);
  }
});

function noteItems(map: string, path: string[]): void {
  const [item] = path;
  if (item !== undefined) return cached.note(partOf(map, item), ...path);
  for (const part of partsOf(map)) cached.note(part);
  for (const id of Object.keys(storedData[map] ?? {})) cached.note(partOf(map, id), id);
}
