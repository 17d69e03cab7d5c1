/*
 * Checks in which languages the directory page offers its labels: at first only the current one,
 * which has no label yet, then one that is added, then one to which the app is switched while the
 * page is open.
 */
import { expect, test, vi } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { provide } from "@/registry";
import { ActiveDirectoryController } from "./active-directory.controller";

vi.mock("@/ui/navigation/ask-before-leaving");

test("labels are written in the language of the app, beside the others that show", () => {
  provide(VlLanguageService, { getLanguage: () => "en" });
  provide(TenantConfigurationService, {
    getTenantProperties: () => ({ appKey: "corvane", tenantKey: "corvane" }),
    getAndNotifyTenantProperties: () => () => {},
  });
  const vm = new ActiveDirectoryController();
  expect(vm.activeLanguages).toEqual(["en"]);
  expect(vm.edited.hasChanges).toBe(false);

  vm.addLanguage("de");
  expect([vm.activeLanguages, vm.edited.hasChanges]).toEqual([["en", "de"], true]);
  // The language en stays in the list although it is no longer current, because addLanguage has
  // given it an empty label.
  appEvents.emit("language:changed", { lang: "fr" });
  expect([vm.languages.current, vm.activeLanguages]).toEqual(["fr", ["en", "de", "fr"]]);
  vm.end();
});
