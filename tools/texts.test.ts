import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { expect, test } from "vitest";
import { UI_LANGUAGES } from "../app/base/language/languages";

const TABLES = "public/i18n/json";

const readTable = (name: string): Record<string, string> =>
  JSON.parse(readFileSync(join(TABLES, `ui-${name}.json`), "utf8"));

const english = readTable("en");
const keys = Object.keys(english);
const others = UI_LANGUAGES.filter((language) => language !== "en");

const code = readdirSync("app", { recursive: true, encoding: "utf8" })
  .filter((file) => /\.(ts|vue)$/.test(file) && !file.endsWith(".test.ts"))
  .map((file) => readFileSync(join("app", file), "utf8"))
  .join("\n");

/** Beginnings of keys that the code puts together, such as `common.language.${code}`. */
const beginnings = [...code.matchAll(/`([a-z][\w-]*\.[\w.-]*)\$\{/g)].map(([, begin]) => begin!);

/** What has to be the same in all languages: the names of parameters, or tags. */
const all = (pattern: RegExp, text = "") => [...text.matchAll(pattern)].map(([, part]) => part!);
const parametersOf = (text?: string) => all(/{{\s*(\w+)\s*}}/g, text);
const tagsOf = (text?: string) =>
  all(/(<\/?(?:a|b|br|em|i|li|p|span|strong|ul|wbr)\b[^>]*>)/g, text);

test("every text is used", () => {
  const isUsed = (key: string) =>
    code.includes(`"${key}"`) ||
    code.includes(`'${key}'`) ||
    beginnings.some((beginning) => key.startsWith(beginning));
  expect(keys.filter((key) => !isUsed(key))).toEqual([]);
});

test.each(others)("%s has every text", (language) => {
  const table = readTable(language);
  expect(keys.filter((key) => !table[key] && english[key])).toEqual([]);
});

test.each(UI_LANGUAGES)("%s has no text, parameter or tag that English lacks", (language) => {
  const texts = [language, `${language}_formally`, `${language}_tenant`].flatMap((name) =>
    Object.entries(readTable(name)),
  );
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

test.each(others)("%s is never too familiar with people who are addressed formally", (language) => {
  const formal = { ...readTable(language), ...readTable(`${language}_formally`) };
  const wrong = Object.keys(formal).filter(
    // It explains the difference.
    (key) =>
      key !== "appconfiguration.helptext.addressUserFormally" &&
      INFORMAL[language]!.test(formal[key]!),
  );
  expect(wrong.map((key) => `${key}: ${formal[key]}`)).toEqual([]);
});
