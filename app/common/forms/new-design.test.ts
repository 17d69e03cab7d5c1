/*
 * Checks which template `newDesign` picks, from changes left in storage and a stubbed list of
 * templates.
 */
import { expect, test } from "vitest";
import { storedEntry } from "@/base/storage/stored-entry";
import { provide } from "@/registry";
import type { FormTemplate } from "./form";
import { FormTemplatesService } from "./form-templates.service";
import { nameOfDesign, newDesign } from "./new-design";

/**
 * By default an unnamed, unpublished survey, so "named", "public" and "form" each miss by just one
 * condition.
 */
const template = (id: string, fields: Partial<FormTemplate> = {}) =>
  ({ id, type: "survey", published: false, title: {}, ...fields }) as FormTemplate;
const begun = template("begun");

// "other" would fit too and stands before "begun" in the list, but no changes are left in it. So
// the first case fails if the kept names are not compared.
test.each([
  { left: ["begun"], opens: begun },
  { left: ["named", "public", "form"], opens: undefined },
  { left: [], opens: undefined },
])("with changes left in $left, a new survey opens the one that was never saved", async (one) => {
  const kept = storedEntry<Record<string, Record<string, unknown>>>("keptChanges");
  kept.value = { nobody: Object.fromEntries(one.left.map((id) => [nameOfDesign(id), [{}]])) };
  provide(FormTemplatesService, {
    nameOf: ({ title }) => title.en ?? "",
    loadFormTemplatesForAdminRealm: async () => [
      template("named", { title: { en: "Lunch" } }),
      template("public", { published: true }),
      template("form", { type: "form" }),
      template("other"),
      begun,
    ],
  });
  // `toBe` asks for the very object from the list, or for none.
  expect((await newDesign("survey")).formTemplate).toBe(one.opens);
});
