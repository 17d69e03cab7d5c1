/*
 * Checks which theme the appearance dialog starts with. Each case stores an own choice and
 * provides a company theme before building the controller, because appTheme is worked out once,
 * during construction.
 */
import { expect, test, vi } from "vitest";
import { VlLocalSettings } from "@/base/storage/vl-local-settings";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { inject, provide } from "@/registry";
import { AppearanceSettingsController } from "./appearance-settings.controller";

// An empty own choice still counts: "" with DARK gives "", since ?? passes over only null and
// undefined.
test.each([
  { own: undefined, company: undefined, shown: "" },
  { own: undefined, company: "DARK", shown: "DARK" },
  { own: "", company: "DARK", shown: "" },
  { own: "LIGHT", company: "DARK", shown: "LIGHT" },
] as const)("own choice $own, company's choice $company", ({ own, company, shown }) => {
  inject(VlLocalSettings).setAppTheme(own);
  provide(TenantConfigurationService, {
    getTenantProperties: () => ({ appKey: "a", tenantKey: "a", themeDesktop: company }),
  });
  expect(new AppearanceSettingsController({}, vi.fn()).appTheme).toBe(shown);
});
