import { isRecord, type PlainRecord } from "@/base/storage/noted";
import { idOf } from "./lay-over";

/**
 * What is chosen and not written, by the name of its field: of that, the last one counts. All other strings are
 * somebody's words, in fields that are yet to come, too.
 */
const CHOSEN =
  /color|theme|font|image|icon|(type|state|repeat|weekDays|bound(String)?|currency|zone|cloud|emoji|effect)$/i;
/** Those of a directory are typed, and a text under "id" is Indonesian. */
const ID = /(?<!enant|lient)Id$/;
/** A day, or a place that was picked on the map, which profiles store as JSON. */
const PICKED = /^(\d{4}-\d\d-\d\d(T|$)|\{"\w+":)/;

interface Question {
  choices?: { id?: string }[];
}

/** The answer to a question may be the id of a choice. */
const isChosen = (field: string, value: unknown, { choices }: Question) =>
  CHOSEN.test(field) || ID.test(field) || choices?.some(({ id }) => id === value);

/** The texts of a record, by where they stand in it: in lists, that is the id of their entry. */
export function textsOf(record: unknown): Map<string, string> {
  const texts = new Map<string, string>();
  eachText(record, "", (place, text) => void texts.set(place, text));
  return texts;
}

/** Puts other texts in the places of some. */
export function replaceTexts(record: object, texts: Map<string, string>): void {
  eachText(record, "", (place, _text, fields, field) => {
    if (texts.has(place)) fields[field] = texts.get(place);
  });
}

type Visit = (place: string, text: string, fields: PlainRecord, field: string) => void;

function eachText(value: unknown, place: string, visit: Visit): void {
  if (Array.isArray(value)) {
    for (const entry of value) {
      const id = isRecord(entry) && idOf(entry);
      if (id) eachText(entry, `${place}/${id}`, visit);
    }
  } else if (isRecord(value)) {
    for (const [field, part] of Object.entries(value)) {
      if (isChosen(field, part, value)) continue;
      if (typeof part !== "string") eachText(part, `${place}/${field}`, visit);
      else if (part && !PICKED.test(part) && !place.endsWith(`/${field} ${part}`)) {
        visit(`${place}/${field}`, part, value, field);
      }
    }
  }
}

export interface ChangedText {
  was: string;
  is: string;
}

/** The texts that differ between two states of a record, by where they stand. */
export function changedTexts(before: unknown, after: unknown): Map<string, ChangedText> {
  const [then, now] = [textsOf(before), textsOf(after)];
  const changed = new Map<string, ChangedText>();
  for (const place of [...then.keys(), ...now.keys()]) {
    const [was = "", is = ""] = [then.get(place), now.get(place)];
    if (was !== is) changed.set(place, { was, is });
  }
  return changed;
}
