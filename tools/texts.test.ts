/*
 * Compares the translation tables with each other and with the source of the app. The English
 * table sets which keys exist; the other languages are measured against it for missing texts and
 * for strange keys, parameters and tags. Whether a key is used is judged from the text of the
 * app's files alone, by finding it in quotes or by matching it to a template string that could
 * produce it. The files are read once, when this module loads, and the tests share them.
 */
import { readdirSync, readFileSync } from "node:fs";
import { dirname, join, relative } from "node:path";
import { expect, test } from "vitest";
import { UI_LANGUAGES } from "../app/base/language/languages";

const TABLES = "public/i18n/json";

const readTable = (name: string): Record<string, string> =>
  JSON.parse(readFileSync(join(TABLES, `ui-${name}.json`), "utf8"));

const english = readTable("en");
const keys = Object.keys(english);
const others = UI_LANGUAGES.filter((language) => language !== "en");

const files = readdirSync("app", { recursive: true, encoding: "utf8" })
  .filter((file) => /\.(ts|vue)$/.test(file) && !file.endsWith(".test.ts"))
  .map((file) => ({ file, text: readFileSync(join("app", file), "utf8") }));
const code = files.map(({ text }) => text).join("\n");

/** What the code nearby calls by name, but for classes of the style sheets. */
const namesAround = (file: string) => {
  // The folder above the file's own: for common/forms/field.vue it is common/, so files in
  // common/tasks/ count as nearby, too.
  const place = join(dirname(file), "..");
  const nearby = files
    .filter((one) => !relative(place, one.file).startsWith(".."))
    .map(({ text }) => text);
  const text = nearby.join("\n").replace(/<style[^]*?<\/style>|\bclass="[^"]*"/g, "");
  // Takes words in quotes and names before a colon: both "open" and size: 3 give a name, open and
  // size.
  return new Set([...text.matchAll(/["'`]([\w-]+)["'`]|(\w+)\??:/g)].map(([, a, b]) => a ?? b));
};

/** Keys that the code puts together, such as `common.language.${code}`, and what it may put in there. */
const patterns = files.flatMap(({ file, text }) => {
  // Only templates with a dot before their first placeholder count as keys; one that begins with a
  // placeholder is passed over.
  const templates = [...text.matchAll(/`([a-z][\w-]*\.[\w.-]*\$\{[^`]*)`/g)];
  if (templates.length === 0) return [];
  const names = namesAround(file);
  return templates.map(([, template]) => {
    // Placeholders that touch become one group: `a.${b}${c}.d` gives ^a\.(.+)\.d$, which finds a
    // single name in a.xy.d.
    const fixed = template!.split(/(?:\$\{[^}]*\})+/).map((part) => part.replaceAll(".", "\\."));
    return { key: new RegExp(`^${fixed.join("(.+)")}$`), names };
  });
});

/** Of names that are put together themselves, and of numbers, the code says nothing. */
const isPutTogether = (key: string) =>
  patterns.some((pattern) =>
    pattern.key
      .exec(key)
      ?.slice(1)
      .every((name) => /[\d._-]/.test(name) || pattern.names.has(name)),
  );

/** What has to be the same in all languages: the names of parameters, or tags. */
const all = (pattern: RegExp, text = "") => [...text.matchAll(pattern)].map(([, part]) => part!);
const parametersOf = (text?: string) => all(/{{\s*(\w+)\s*}}/g, text);
const tagsOf = (text?: string) =>
  all(/(<\/?(?:a|b|br|em|i|li|p|span|strong|ul|wbr)\b[^>]*>)/g, text);

test("every text is used", () => {
  // The key must fill the quotes, so a longer key that begins with it doesn't count as its use.
  const isUsed = (key: string) =>
    code.includes(`"${key}"`) || code.includes(`'${key}'`) || isPutTogether(key);
  expect(keys.filter((key) => !isUsed(key))).toEqual([]);
});

test.each(others)("%s has every text", (language) => {
  const table = readTable(language);
  // A text may be missing or empty only where the English one is empty, too.
  expect(keys.filter((key) => !table[key] && english[key])).toEqual([]);
});

test.each(UI_LANGUAGES)("%s has no text, parameter or tag that English lacks", (language) => {
  // All three tables must exist for each language, English included, as reading a missing file
  // throws.
  const texts = [language, `${language}_formally`, `${language}_tenant`].flatMap((name) =>
    Object.entries(readTable(name)),
  );
  // For a key that English lacks, both lists are empty, and the first condition below reports it.
  // The comparison goes one way: a translation may leave out a parameter or tag, but not bring one
  // of its own.
  const strange = texts.filter(([key, text]) => {
    const parameters = parametersOf(english[key]);
    const tags = tagsOf(english[key]);
    return (
      !(key in english) ||
      parametersOf(text).some((name) => !parameters.includes(name)) ||
      tagsOf(text).some((tag) => !tags.includes(tag))
    );
  });
  expect(strange.map(([key, text]) => `${key}: ${text}`)).toEqual([]);
});

/** Words with which nobody is addressed formally. */
const INFORMAL: Partial<Record<(typeof UI_LANGUAGES)[number], RegExp>> = {
  de: /(?<!\p{L})(du|dich|dir|dein\p{L}*|euch|eure\p{L}*)(?!\p{L})/iu,
  cs: /(?<!\p{L})(tebe|tobě|tebou|tvůj|tvoje|tvé|tvá|tvého|tvých|tvým)(?!\p{L})/iu,
  es: /(?<!\p{L})(tú|tus?|ti|contigo|tuy[oa]s?)(?!\p{L})/iu,
  fr: /(?<!\p{L})(tu|toi|ton|ta|tes|tien(ne)?s?)(?!\p{L})/iu,
  it: /(?<!\p{L})(tu|te|tuo|tua|tuoi|tue)(?!\p{L})/iu,
  pl: /(?<!\p{L})(ty|ciebie|tobie|tobą|cię|ci|twój|twoj\p{L}*|twego)(?!\p{L})/iu,
  pt: /(?<!\p{L})(tu|te|ti|contigo|teus?|tuas?)(?!\p{L})/iu,
  ru: /(?<!\p{L})(ты|тебя|тебе|тобой|твой|твоя|тво\p{L}*)(?!\p{L})/iu,
  uk: /(?<!\p{L})(ти|тебе|тобі|тобою|твій|тво\p{L}*)(?!\p{L})/iu,
};

// A language added to UI_LANGUAGES needs its pattern in INFORMAL, or this test throws when it
// looks for one.
test.each(others)("%s is never too familiar with people who are addressed formally", (language) => {
  // The formal texts are laid over the usual ones, so a key without a formal version is tested
  // with the text that everybody gets.
  const formal = { ...readTable(language), ...readTable(`${language}_formally`) };
  const wrong = Object.keys(formal).filter(
    // It explains the difference.
    (key) =>
      key !== "appconfiguration.helptext.addressUserFormally" &&
      INFORMAL[language]!.test(formal[key]!),
  );
  expect(wrong.map((key) => `${key}: ${formal[key]}`)).toEqual([]);
});
