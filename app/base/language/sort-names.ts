import { inOrder } from "@/base/utils/in-order";
import { makeSearchable } from "@/base/utils/make-searchable";
import { dateLanguage } from "./date-locales";
import type { UiLanguage } from "./languages";

/** Letters with a place of their own, right behind the letter before them: "cč" puts Čapek behind Czerny. */
const OWN_LETTERS: Partial<Record<UiLanguage, string>> = {
  cs: "cč rř sš zž",
  es: "nñ",
  pl: "aą cć eę lł nń oó sś zźż",
};
const CYRILLIC = "гґ еє иіїй";
/** Comes after every letter. */
const BEHIND = 0xe000;

interface Alphabet {
  letters: RegExp;
  keys: Map<string, string>;
}

const alphabets = new Map<UiLanguage, Alphabet>();

/** A name as it is compared, character by character, to stand where a phone book has it. */
export function sortKey(name = ""): string {
  const small = name.toLowerCase();
  const isCzech = dateLanguage.value === "cs";
  // Nearly all names are plain ones, and companies have thousands.
  if (!isCzech && !/[\u0080-\uffff]/.test(small)) return small;
  const { letters, keys } = alphabet();
  const placed = small.normalize("NFC").replace(letters, (letter) => keys.get(letter)!);
  return makeSearchable(placed);
}

/** The letter under which a phone book has a name, by its key. */
export function letterOf(key: string): string {
  const isOwn = key.charCodeAt(1) >= BEHIND;
  const own = isOwn && [...alphabet().keys].find(([, place]) => key.startsWith(place));
  return (own ? own[0] : key.charAt(0)).toUpperCase();
}

/** In the order of a phone book of the reader's country. */
export function sortedByName<T>(all: readonly T[], nameOf: (one: T) => string | undefined): T[] {
  return all
    .map((one) => ({ one, key: sortKey(nameOf(one)) }))
    .sort((a, b) => inOrder(a.key, b.key))
    .map(({ one }) => one);
}

function alphabet(): Alphabet {
  const language = dateLanguage.value;
  const known = alphabets.get(language);
  if (known) return known;
  const rows = `${CYRILLIC} ${OWN_LETTERS[language] ?? ""}`.trim().split(" ");
  const keys = new Map(
    rows.flatMap(([before, ...own]) =>
      own.map((letter, index) => [letter, before + String.fromCharCode(BEHIND + index)] as const),
    ),
  );
  // Two letters that count as one.
  if (language === "cs") keys.set("ch", `h${String.fromCharCode(BEHIND)}`);
  const made = { letters: new RegExp([...keys.keys()].join("|"), "g"), keys };
  alphabets.set(language, made);
  return made;
}
