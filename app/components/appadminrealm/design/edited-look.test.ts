/*
 * Tries out the colours of a company against the running app, with the real tenant service and a
 * real record. Each test changes the look through `EditedLook` and then reads the draft, the
 * resulting colours or the style of the document. The style follows through a Vue watcher, so a
 * test has to await `nextTick` before it reads it.
 */
import { beforeEach, expect, test } from "vitest";
import { nextTick } from "vue";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { EditedRecord } from "@/base/records/edited-record";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { TenantProperties } from "@/base/tenant/tenant-properties";
import { inject, provide } from "@/registry";
import { EditedLook, OPTIONAL_COLORS } from "./edited-look";

const CORVANE: TenantProperties = {
  appKey: "corvane",
  tenantKey: "corvane",
  primaryColor: "#3366cc",
  secondaryColor: "#c2541d",
  primaryColorLight: "#ddeeff",
};
let edited: EditedRecord<TenantProperties>;
let look: EditedLook;

const shown = (name = "--theme-primary-color") =>
  document.documentElement.style.getPropertyValue(name);

beforeEach(() => {
  provide(VlLanguageService, { deactivateAdditionalFallbackLanguage: async () => undefined });
  // Passes a copy, so that no test can change `CORVANE` itself for the next one.
  inject(TenantConfigurationService).overwriteTenantPropertiesWithCachedTenantProperties({
    ...CORVANE,
  });
  edited = new EditedRecord(inject(TenantConfigurationService).getTenantProperties());
  look = new EditedLook(edited);
});

test("the running app shows a colour as soon as it is complete, until it is taken back", async () => {
  look.change("primaryColor", "#42B968");
  look.change("primaryColorLight", undefined);
  await nextTick();
  expect(shown()).toBe("#42B968");
  expect(look.colors.primaryColorLight).toBe("#bbe7c9");

  // Half typed, the primary colour is left out of the look, and a look without a main colour is
  // not tried on. So the last complete one stays.
  look.change("primaryColor", "#42B");
  await nextTick();
  expect(shown()).toBe("#42B968");

  look.change("primaryColor", "#111111");
  await nextTick();
  edited.reset();
  await nextTick();
  expect(shown()).toBe("#3366cc");
  expect(edited.hasChanges).toBe(false);

  look.change("primaryColor", "#111111");
  await nextTick();
  // Takes the look back directly and not through the watcher, so no tick is needed before reading.
  look.end();
  expect(shown()).toBe("#3366cc");
});

test("all colours follow the primary one, until somebody chooses another", async () => {
  const { draft } = edited;
  look.isGenerateColorsViaPrimaryColorActivated = true;
  look.change("primaryColor", "#42B968");
  expect(draft.secondaryColor).toBe(draft.warningColor);
  expect(look.colors.primaryColorLight).toBe("#bbe7c9");
  // The light primary colour that `CORVANE` came with is gone as well: generating clears the
  // optional colours except these two, which it sets itself.
  const own = OPTIONAL_COLORS.filter((name) => draft[name]);
  expect(own).toEqual(["noticeColor", "warningColor"]);

  await nextTick();
  await edited.save(async () => undefined);
  await nextTick();
  // Saving ends the changes too, but the main colours last tried still equal the draft, so this
  // doesn't count as taking back. The reset below brings other main colours and switches it off.
  expect(look.isGenerateColorsViaPrimaryColorActivated).toBe(true);
  look.change("primaryColor", "#111111");
  await nextTick();
  edited.reset();
  await nextTick();
  expect(look.isGenerateColorsViaPrimaryColorActivated).toBe(false);

  look.isGenerateColorsViaPrimaryColorActivated = true;
  look.change("secondaryColor", "#123456");
  expect(look.isGenerateColorsViaPrimaryColorActivated).toBe(false);
  look.change("primaryColor", "#000000");
  expect(draft.secondaryColor).toBe("#123456");
});

test("the bar loses a colour that the record has by an older name, too", async () => {
  const { draft } = edited;
  draft.topBarColor = draft.topBarBackgroundColor = "#224488";
  look.change("topBarBackgroundColor", undefined);
  await nextTick();
  expect(shown("--vlTopBarBackgroundColor")).toBe(CORVANE.primaryColor);
});

test("own backgrounds keep their places, and go with another scheme", () => {
  const { draft } = edited;
  look.changeBackground("backgroundColorScheme", 2, "#123456");
  // The places before the chosen one are filled with null, so that the third colour stays third
  // and the scheme supplies the first two.
  expect(draft.backgroundColorScheme).toEqual([null, null, "#123456"]);
  expect(look.colors.backgroundColorScheme.slice(0, 3)).toEqual(["#00B1E8", "#8D00E8", "#123456"]);

  look.changeColorScheme("5");
  expect(draft.backgroundColorScheme).toEqual([]);
  expect(look.colors.backgroundColorSchemeLight).toEqual(Array(7).fill("#ebebeb"));
});
