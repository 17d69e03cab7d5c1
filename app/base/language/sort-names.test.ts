/*
 * Checks that names sort as in a phone book of the chosen language, and under which letter they
 * stand. Sort keys are made from the shared date language, so it has to be set first.
 */
import { expect, test } from "vitest";
import { setDateLanguage } from "./date-locales";
import type { UiLanguage } from "./languages";
import { letterOf, sortedByName, sortKey } from "./sort-names";

test.each<[UiLanguage, string]>([
  ["en", "Čapek Cheung Czerny Lodge Łódź Lutz Žižek Zuse"],
  ["de", "Ober Öffner Ofner Otto"],
  ["cs", "Cibulka Czerny Čapek Hus Chalupa Ibsen Říha Svoboda Šafář"],
  ["pl", "Lis Luty Łaski Łódź Mazur Zych Źrebak Żak"],
  ["es", "Navarro Nuñez Nuria Ñíguez Ortega"],
  ["uk", "Гук Ґудзь Дяк Єрмак Жук Иванов Іваненко Їжак Йовенко Коваль Яценко"],
  ["ru", "Ежов Ёлкин Жуков Иванов Йорк Ким"],
])("%s has names in the order of its phone books", (language, names) => {
  setDateLanguage(language);
  const inOrder = names.split(" ");
  expect(sortedByName(inOrder.toReversed(), (name) => name)).toEqual(inOrder);
});

test("a phone book puts names under the letters of its language", () => {
  // A function, because the keys must be made anew after a change of language. In Czech "chalupa"
  // gets a key of "h" and U+E000, which leads back to "CH".
  const letters = () => ["Łaski", "Chalupa", "Їжак", "Öffner", ""].map((n) => letterOf(sortKey(n)));
  setDateLanguage("pl");
  expect(letters()).toEqual(["Ł", "C", "Ї", "O", ""]);
  setDateLanguage("cs");
  expect(letters()).toEqual(["L", "CH", "Ї", "O", ""]);
});
