import { readdirSync, readFileSync } from "node:fs";
import { join } from "node:path";
import { expect, test } from "vitest";

const TABLES = "public/i18n/json";

const readTable = (file: string): Record<string, string> =>
  JSON.parse(readFileSync(join(TABLES, file), "utf8"));

const code = readdirSync("app", { recursive: true, encoding: "utf8" })
  .filter((file) => /\.(ts|vue)$/.test(file) && !file.endsWith(".test.ts"))
  .map((file) => readFileSync(join("app", file), "utf8"))
  .join("\n");

/** Beginnings of keys that the code puts together, such as `common.language.${code}`. */
const beginnings = [...code.matchAll(/`([a-z][\w-]*\.[\w.-]*)\$\{/g)].map(([, begin]) => begin!);

test("every text is used", () => {
  const isUsed = (key: string) =>
    code.includes(`"${key}"`) ||
    code.includes(`'${key}'`) ||
    beginnings.some((beginning) => key.startsWith(beginning));
  expect(Object.keys(readTable("ui-en.json")).filter((key) => !isUsed(key))).toEqual([]);
});

test("no language has a text or a parameter that English lacks", () => {
  const english = readTable("ui-en.json");
  const parameters = (text = "") => [...text.matchAll(/{{\s*(\w+)\s*}}/g)].map(([, name]) => name);
  const strange = readdirSync(TABLES).flatMap((file) =>
    Object.entries(readTable(file))
      .filter(([key, text]) => {
        const known = parameters(english[key]);
        return !(key in english) || parameters(text).some((name) => !known.includes(name));
      })
      .map(([key]) => `${file}: ${key}`),
  );
  expect(strange).toEqual([]);
});

test('German has every text, and says no "du" to people who are addressed formally', () => {
  const german = readTable("ui-de.json");
  const formal = { ...german, ...readTable("ui-de_formally.json") };
  expect(Object.keys(readTable("ui-en.json")).filter((key) => !(key in german))).toEqual([]);
  const informal = /\b(du|dich|dir|dein\w*|euch|eure\w*)\b/i;
  expect(Object.keys(formal).filter((key) => informal.test(formal[key]!))).toEqual([]);
});
