/*
 * Runs the language service on text tables that are put in place by hand, and on a faked fetch
 * where a table is absent. The tables and the chain in which they are searched belong to the
 * module, not to the service, so a test sets its language before it looks at texts. The path leads
 * from looking up the app's texts, through choosing a language for records, to loads that fail or
 * hang.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { inject } from "@/registry";
import { languageOfLocale, type UiLanguage } from "./languages";
import { setTable, t, tMarkup, type TextKey } from "./texts";
import { type LanguageContainer, VlLanguageService } from "./vl-language.service";

const KEY = "common.button.close" as TextKey;

// The empty French and Italian tables let a lookup fall through to English without a fetch.
// Spanish and Ukrainian get none, so that later tests have something to load.
beforeEach(() => {
  setTable("en", { [KEY]: "Close, {{name}}" });
  setTable("de", { [KEY]: "Schließ, {{name}}" });
  setTable("de_formally", { [KEY]: "Schließen Sie, {{name}}" });
  for (const table of ["fr", "fr_formally", "it"]) setTable(table, {});
  for (const language of ["en", "de", "fr", "it"]) setTable(`${language}_tenant`, {});
});

/**
 * Goes through `setLanguage`, which neither stores a choice for the person nor emits an event.
 */
async function inLanguage(language: UiLanguage): Promise<VlLanguageService> {
  const service = inject(VlLanguageService);
  await service.setLanguage(language);
  return service;
}

test("a text comes from the most fitting table, and shows what people typed as they typed it", async () => {
  const service = await inLanguage("de");
  expect(t(KEY, { name: "<b>Ann</b>" })).toBe("Schließ, <b>Ann</b>");
  expect(tMarkup(KEY, { name: "<b>Ann</b>" }).html).toBe("Schließ, &lt;b&gt;Ann&lt;/b&gt;");
  await service.activateFormallyLanguage();
  expect(t(KEY, { name: "Ann" })).toBe("Schließen Sie, Ann");
  // The change of language drops the formal tables, and the French ones are empty, so the English
  // text stands in.
  await service.setLanguage("fr");
  expect(t(KEY, { name: "Ann" })).toBe("Close, Ann");
});

const greetings: {
  language: UiLanguage;
  value: LanguageContainer;
  wanted?: string;
  /**
   * Left out where nothing is found: Dutch is no language of the app, so "Hoi" turns up only when
   * "nl" is asked for.
   */
  best?: string;
}[] = [
  { language: "en", value: { de: "Hallo", fr: "Salut" }, best: "Hallo" },
  { language: "fr", value: { de: "Hallo", fr: "Salut" }, best: "Salut" },
  { language: "it", value: { de: "Hallo", fr: "Salut" }, best: "Hallo" },
  { language: "de", value: { de: "", en: "Hello" }, best: "Hello" },
  { language: "en", value: { nl: "Hoi" } },
  { language: "en", value: { nl: "Hoi" }, wanted: "nl", best: "Hoi" },
];

test.each(greetings)("in $language, $value shows $best", async (greeting) => {
  const service = await inLanguage(greeting.language);
  const shown = service.getLanguageContentViaContainer(greeting.value, greeting.wanted);
  expect(shown).toBe(greeting.best);
});

test("parts of records come from the first language that has them", async () => {
  const service = await inLanguage("de");
  // The empty German heading counts as absent, so the search goes on to English.
  const article = { de: { heading: "" }, en: { heading: "News" } };
  expect(service.getLanguageContentViaContainerAndSubElement(article, undefined, "heading")).toBe(
    "News",
  );
});

test("only a real change of the language is announced", async () => {
  const service = await inLanguage("de");
  const changed = vi.fn();
  appEvents.on("language:changed", changed);
  await service.setLanguageAndNotify("de");
  await service.setLanguageAndNotify("en");
  expect(changed.mock.calls).toEqual([[{ lang: "en" }]]);
  expect(service.is24Hour()).toBe(false);
});

test("a language that can't be loaded changes nothing, and can be chosen again", async () => {
  const service = await inLanguage("de");
  const fetching = vi.spyOn(globalThis, "fetch").mockRejectedValue(new Error("offline"));
  // `loadTable` swallows the failure; `needTable` turns the absent table into a rejection before
  // the language or the chain is touched.
  await expect(service.setLanguageAndNotify("es")).rejects.toThrow();
  expect([service.getLanguage(), t(KEY, { name: "Ann" })]).toEqual(["de", "Schließ, Ann"]);

  // The failed load was forgotten, so this try fetches again. Each call needs a new Response,
  // since a body can be read only once and the tenant's table is fetched too.
  fetching.mockImplementation(async () => Response.json({ [KEY]: "Cerrar, {{name}}" }));
  await service.setLanguageAndNotify("es");
  expect([service.getLanguage(), t(KEY, { name: "Ann" })]).toEqual(["es", "Cerrar, Ann"]);
});

test("texts that never arrive keep nobody waiting for ever", async () => {
  const patience = new AbortController();
  vi.spyOn(AbortSignal, "timeout").mockReturnValue(patience.signal);
  vi.spyOn(globalThis, "fetch").mockImplementation(
    (_, options) =>
      new Promise((_, reject) => options?.signal?.addEventListener("abort", () => reject())),
  );
  // Runs synchronously as far as the fetches, so their listeners are in place before the abort;
  // one added later would never hear it.
  const starting = inLanguage("uk");
  patience.abort();
  await starting;
  expect(t(KEY, { name: "Ann" })).toBe("Close, Ann");
});

test.each([
  ["nl_NL", "en"],
  ["pt-BR", "pt"],
  ["de", "de"],
  ["pl_PL", "pl"],
])("a device in %s starts in %s", (locale, language) => {
  expect(languageOfLocale(locale)).toBe(language);
});
