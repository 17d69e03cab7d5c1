import { Linter } from "eslint";
import { readFileSync } from "node:fs";
import { expect, test, vi } from "vitest";
import { UI_LANGUAGES } from "@/base/language/languages";

const code = readFileSync("public/outdated-browser.js", "utf8");

test("the notice for old browsers speaks the language of each", () => {
  const [page] = readFileSync("index.html", "utf8").match(/<p id="outdated-browser".*?<\/p>/s)!;
  const notices = UI_LANGUAGES.map((language) => {
    document.body.innerHTML = page;
    vi.spyOn(navigator, "language", "get").mockReturnValue(`${language}-XX`);
    new Function(code)();
    const notice = document.getElementById("outdated-browser")!;
    expect(notice.lang || "en").toBe(language);
    return [notice.firstChild, notice.querySelector("a")].map((part) => part!.textContent!.trim());
  });
  expect(new Set(notices.flat()).size).toBe(2 * UI_LANGUAGES.length);
});

test("the oldest browsers can read it", () => {
  const oldest = { ecmaVersion: 5, sourceType: "script" } as const;
  expect(new Linter().verify(code, { languageOptions: oldest })).toEqual([]);
});
