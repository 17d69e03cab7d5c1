/*
 * Checks which text and date ShowContentController shows for a legal document, and that it follows
 * the language. TenantDataService is a mock, so the tests control the parts of each document. The
 * content arrives asynchronously, which is why they wait for it after construction.
 */
import { expect, test, vi } from "vitest";
import { setTable } from "@/base/language/texts";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import {
  type LegalTexts,
  type PossibleTexts,
  TenantDataService,
} from "@/base/tenant/tenant-data.service";
import { inject, provide } from "@/registry";
import { type LegalDocument, ShowContentController } from "./show-content.controller";

/** A text in each of the languages, last changed in the year that stands for it. */
function texts(values: Record<string, string>): LegalTexts {
  const years: Record<string, string> = { en: "2024", de: "2025", fr: "2026" };
  // Gives each language its own year, so that a date reveals the language from which it was taken.
  return Object.fromEntries(
    Object.entries(values).map(([language, value]) => [
      language,
      { value, lastModified: years[language] ?? "" },
    ]),
  );
}

/**
 * The blanks at the end show that each part is trimmed before joining: "For all. " and "Ours."
 * become "For all.Ours.".
 */
const defaultPrivacy = texts({ en: "For all. ", de: "Für alle. " });

// The last row is in English, whose text is only blanks, so German steps in although French comes
// first in the object. The date is picked separately and remains the English "2024".
test.each<{
  name: string;
  type?: LegalDocument;
  hides?: boolean;
  own: PossibleTexts;
  shown: unknown;
}>([
  { name: "both parts", own: texts({ en: "Ours." }), shown: ["For all.Ours.", "2024"] },
  { name: "the own part", hides: true, own: texts({ en: "Ours." }), shown: ["Ours.", "2024"] },
  { name: "no own part", own: {}, shown: ["For all.", undefined] },
  { name: "an own part that was never written", own: null, shown: ["For all.", undefined] },
  { name: "nothing at all", hides: true, own: {}, shown: ["", undefined] },
  {
    name: "the next language for one without text",
    type: "terms",
    own: texts({ fr: "Pour nous.", en: " \n", de: " Für uns. " }),
    shown: ["Für uns.", "2024"],
  },
])("a legal document shows $name", async ({ type = "privacy", hides, own, shown }) => {
  provide(TenantConfigurationService, {
    getTenantProperties: () => ({ appKey: "", tenantKey: "", hideDefaultPrivacy: hides }),
  });
  const getLegalPrivacy = vi.fn(async () => ({ defaultPrivacy, extraPrivacy: own }));
  provide(TenantDataService, { getLegalPrivacy, getLegalTerm: async () => own });
  const page = new ShowContentController(() => type);
  // Loading has begun, but nothing may be shown before the answer is there.
  expect(page.content).toBeUndefined();
  await vi.waitFor(() => expect([page.content, page.lastModified]).toEqual(shown));
  // Ends the watcher and takes the page off the overlay stack, so that neither reaches into the
  // next test.
  page.end();
});

test("another language shows at once, without asking again", async () => {
  for (const table of ["de_tenant", "de", "en"]) setTable(table, {});
  const getLegalNotice = vi.fn(async () => texts({ en: "Notice", de: "Impressum" }));
  provide(TenantDataService, { getLegalNotice });
  const page = new ShowContentController(() => "notice");
  await vi.waitFor(() => expect(page.content).toBe("Notice"));
  // Not awaited: the expectation on the next line holds only if the switch takes effect at once,
  // with the parts that are already loaded.
  void inject(VlLanguageService).setLanguage("de");
  expect(page.content).toBe("Impressum");
  expect(getLegalNotice).toHaveBeenCalledOnce();
  page.end();
});
