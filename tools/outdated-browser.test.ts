/*
 * Holds index.html and the script for outdated browsers, both read as plain text, to three rules:
 * a notice in each interface language, the same conditions in styles and script, and syntax that
 * ES5 knows.
 */
import { Linter } from "eslint";
import { readFileSync } from "node:fs";
import { expect, test, vi } from "vitest";
import { UI_LANGUAGES } from "@/base/language/languages";

const page = readFileSync("index.html", "utf8");
const code = readFileSync("public/outdated-browser.js", "utf8");

test("the notice for old browsers speaks the language of each", () => {
  const [paragraph] = page.match(/<p id="outdated-browser".*?<\/p>/s)!;
  const notices = UI_LANGUAGES.map((language) => {
    document.body.innerHTML = paragraph;
    vi.spyOn(navigator, "language", "get").mockReturnValue(`${language}-XX`);
    // Runs the script anew for each language, on the fresh paragraph and the mocked
    // navigator.language.
    new Function(code)();
    const notice = document.getElementById("outdated-browser")!;
    expect(notice.lang || "en").toBe(language);
    return [notice.firstChild, notice.querySelector("a")].map((part) => part!.textContent!.trim());
  });
  // Two texts per language, and no two alike: three languages would need six.
  expect(new Set(notices.flat()).size).toBe(2 * UI_LANGUAGES.length);
});

test("whoever sees the notice gets its languages", () => {
  // The order counts, too: the pairs must follow each other as in the CSS.supports calls.
  const [, needed = ""] = page.match(/@supports (.+) {\s+#outdated-browser/)!;
  const asked = page.matchAll(/CSS\.supports\("(.+?)", "(.+?)"\)/g);
  expect([...asked].map(([, name, value]) => `(${name}: ${value})`)).toEqual(needed.split(" and "));
});

test("the oldest browsers can read it", () => {
  const oldest = { ecmaVersion: 5, sourceType: "script" } as const;
  // No rules are set, so what comes back are errors of parsing.
  expect(new Linter().verify(code, { languageOptions: oldest })).toEqual([]);
});
