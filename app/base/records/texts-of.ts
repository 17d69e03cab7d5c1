import { isRecord } from "@/base/storage/noted";
import { idOf } from "./lay-over";

/**
 * What is chosen and not written, by the name of its field: of that, the last one counts. All other strings are
 * somebody's words, in fields that are yet to come, too.
 */
const CHOSEN =
  /color|theme|font|image|icon|(type|state|repeat|weekDays|hours|bound(String)?|currency|zone|cloud|emoji|effect)$/i;
/** Those of a directory are typed, and a text under "id" is Indonesian. */
const ID = /(?<!enant|lient)Id$/;
const DAY = /^\d{4}-\d\d-\d\d(T|$)/;

interface Question {
  choices?: { id?: string }[];
}

/** The answer to a question may be the id of a choice. */
const isChosen = (field: string, value: unknown, { choices }: Question) =>
  CHOSEN.test(field) || ID.test(field) || choices?.some(({ id }) => id === value);

/** The texts of a record, by where they stand in it: in lists, that is the id of their entry. */
function textsOf(record: unknown): Map<string, string> {
  const texts = new Map<string, string>();
  collect(record, "", texts);
  return texts;
}

function collect(value: unknown, place: string, texts: Map<string, string>): void {
  if (typeof value === "string") {
    if (value && !DAY.test(value)) texts.set(place, value);
  } else if (Array.isArray(value)) {
    for (const entry of value) {
      const id = isRecord(entry) && idOf(entry);
      if (id) collect({ ...entry, id: undefined }, `${place}/${id}`, texts);
    }
  } else if (isRecord(value)) {
    for (const [field, part] of Object.entries(value)) {
      if (!isChosen(field, part, value)) collect(part, `${place}/${field}`, texts);
    }
  }
}

export interface ChangedText {
  was: string;
  is: string;
}

/** On which texts changed ones were written, where that is not what the record said before. */
export type Origins = Map<string, string>;

/** The texts that differ between two states of a record, by where they stand. */
export function changedTexts(
  before: unknown,
  after: unknown,
  origins?: Origins,
): Map<string, ChangedText> {
  const [then, now] = [textsOf(before), textsOf(after)];
  const changed = new Map<string, ChangedText>();
  for (const place of [...then.keys(), ...now.keys()]) {
    const [was = "", is = ""] = [then.get(place), now.get(place)];
    if (was !== is) changed.set(place, { was: origins?.get(place) ?? was, is });
  }
  return changed;
}

/**
 * Whether one of the changed texts is another one by now than the one on which it was written: saving would
 * take that away from whoever wrote it.
 */
export function haveCollided(present: object, changed: Map<string, ChangedText>): boolean {
  const texts = textsOf(present);
  return [...changed].some(([place, { was, is }]) => {
    const there = texts.get(place) ?? "";
    return there !== was && there !== is;
  });
}
