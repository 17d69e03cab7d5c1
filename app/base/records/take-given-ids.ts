import { isRecord } from "@/base/storage/noted";
import { idOf, IDS, withoutPlace } from "./lay-over";
import { MARK, says } from "./says";
import { textsOf } from "./texts-of";

interface States {
  sent: unknown;
  /** What has become of it here since. */
  own?: unknown;
  /** The record when it was sent, and as it is by now. */
  known: unknown;
  present: unknown;
}

/** New entries of lists that have arrived without an answer get the ids that they have in the record by now. */
export function takeGivenIds({ sent, own, known, present }: States): void {
  const [parts, here] = [partsOf(sent), partsOf(own)];
  const [before, now] = [partsOf(known), partsOf(present)];
  const added = [...now].filter(([id]) => !before.has(id) && !parts.has(id));
  for (const [id, part] of parts) {
    let there = now.get(id);
    if (!there && Array.isArray(sent)) {
      const place = added.findIndex(([, one]) => isSame(one, part));
      if (place < 0) continue;
      there = added.splice(place, 1)[0]![1];
      for (const entry of [part, here.get(id)]) takeId(entry, there);
    }
    takeGivenIds({ sent: part, own: here.get(id), known: before.get(id), present: there });
  }
}

/** Who has written more there is somebody else. */
const isSame = (there: unknown, sent: unknown) =>
  says(there, withoutPlace(sent)) && textsOf([there]).size === textsOf([sent]).size;

/** The fields of a record by their names, or the entries of a list by their ids. */
function partsOf(value: unknown): Map<string, unknown> {
  if (isRecord(value)) return new Map(Object.entries(value));
  const entries = Array.isArray(value) ? value.filter(isRecord) : [];
  return new Map(entries.map((entry) => [idOf(entry)!, entry] as const).filter(([id]) => id));
}

function takeId(entry: unknown, there: unknown): void {
  if (!isRecord(entry) || !isRecord(there)) return;
  for (const field of Object.keys(entry)) if (MARK.test(field)) delete entry[field];
  for (const field of IDS) if (there[field] != null) entry[field] = there[field];
}
