/*
 * Mounts the language picker in a small Vue app that plays its parent, then adds, chooses and
 * removes languages by clicks. The parent keeps the chosen code and the list of active codes in
 * refs, which the picker changes only through its events. Names come from a text table set before
 * each test; the action sheet and the delete question are mocks whose next answer is queued before
 * the click. The returned functions query the page afresh, so a test has to wait for the render
 * before it reads them.
 */
import { Quasar } from "quasar";
import { beforeEach, expect, test, vi } from "vitest";
import { createApp, h, nextTick, ref, watch } from "vue";
import { UI_LANGUAGES } from "@/base/language/languages";
import { setTable, useTables } from "@/base/language/texts";
import { provide } from "@/registry";
import { VlActionSheetService } from "@/ui/action-sheet/vl-action-sheet.service";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import VlSelectLanguage from "./vl-select-language.vue";

const confirmDelete = vi.fn();
const show = vi.fn();

beforeEach(async () => {
  provide(VlPopupService, { confirmDelete });
  provide(VlActionSheetService, { show });
  setTable("test", {
    "common.language.de": "A",
    "common.language.en": "B",
    "common.language.fr": "C",
  });
  await useTables(["test"]);
});

function open(...codes: string[]) {
  // Starts with no choice, so the first one has to come from the picker itself.
  const language = ref("");
  const languages = ref(codes);
  const heard: string[] = [];
  const place = document.body.appendChild(document.createElement("div"));
  createApp(() =>
    h(VlSelectLanguage, {
      modelValue: language.value,
      "onUpdate:modelValue": (code) => (language.value = code),
      activeLanguages: languages.value,
      // The push goes through the ref's reactive array, so the picker is rendered again without a
      // new array being assigned.
      onAddLanguage: (code) => languages.value.push(code),
      onRemoveLanguage: (code) => {
        // Whoever drops the texts of a language must not be showing them any more.
        heard.push(`${code} removed, ${language.value} shown`);
        languages.value = languages.value.filter((one) => one !== code);
      },
    }),
  )
    .use(Quasar)
    .mount(place);
  // The table above has no text for this label, so the buttons are found by its key.
  const buttons = (label: string) => place.querySelectorAll<HTMLElement>(`[aria-label="${label}"]`);
  return {
    language,
    languages,
    heard,
    names: () => [...place.querySelectorAll(".name")].map((name) => name.textContent?.trim()),
    removeButtons: () => buttons("select-language.button.remove"),
    addButtons: () => place.querySelectorAll<HTMLElement>(".add"),
  };
}

test("the languages stand in the order of their names, and the first is chosen", async () => {
  const { language, names } = open("fr", "xx", "de");
  await nextTick();
  // "de" is called A and "fr" is called C, so "de" moves to the front and is chosen; "xx" gets no
  // entry.
  expect([names(), language.value]).toEqual([["A", "C"], "de"]);
});

test("a language is added in its place, and chosen", async () => {
  const { language, names, addButtons } = open("fr", "de");
  show.mockResolvedValueOnce("en");
  addButtons()[0]!.click();
  await vi.waitFor(() => expect(language.value).toBe("en"));
  await nextTick();
  expect(names()).toEqual(["A", "B", "C"]);
});

test("whoever has added a language writes at once where its text waits for him", async () => {
  const { language, names, addButtons } = open("fr", "de");
  // The chosen language's button counts only while it holds the focus, so this checks focus and
  // choice together.
  const isChosen = () => document.activeElement?.getAttribute("aria-pressed") === "true";
  show.mockResolvedValueOnce("en");
  addButtons()[0]!.click();
  await vi.waitFor(() => expect(isChosen()).toBe(true));

  const text = document.body.appendChild(document.createElement("textarea"));
  // With "post" the text field takes the focus after Vue has updated the page, as a parent's own
  // editor would.
  watch(language, () => text.focus(), { flush: "post" });
  show.mockResolvedValueOnce("es");
  addButtons()[0]!.click();
  await vi.waitFor(() => expect(names()).toHaveLength(4));
  // Lets waiting promises and renders finish first. A picker that took the focus back late would
  // otherwise go unnoticed.
  await new Promise((done) => setTimeout(done));
  expect(document.activeElement).toBe(text);
});

test("a language goes only when the person is sure; the last one stays", async () => {
  const { language, languages, heard, removeButtons } = open("de", "fr");
  confirmDelete.mockResolvedValueOnce(false);
  // The second button belongs to "fr". Even a refused removal chooses that language, which also
  // shows that the click has been dealt with.
  removeButtons()[1]!.click();
  await vi.waitFor(() => expect(language.value).toBe("fr"));
  expect(languages.value).toEqual(["de", "fr"]);

  confirmDelete.mockResolvedValueOnce(true);
  removeButtons()[1]!.click();
  // "fr" was chosen until now, so the picker must move to "de" before it tells the parent to
  // remove "fr".
  await vi.waitFor(() => expect(heard).toEqual(["fr removed, de shown"]));
  expect([languages.value, language.value]).toEqual([["de"], "de"]);
  await nextTick();
  expect(removeButtons()).toHaveLength(0);
});

test("with all languages there is none to add", () => {
  expect(open(...UI_LANGUAGES).addButtons()).toHaveLength(0);
});
