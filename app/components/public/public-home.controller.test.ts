/*
 * Plays the company configuration to the public home page and counts reloads and switches to the
 * review company. The double hands over its listener, so the test decides when news arrives.
 */
import { expect, test, vi } from "vitest";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { TenantProperties } from "@/base/tenant/tenant-properties";
import { provide } from "@/registry";
import { PublicHomeController } from "./public-home.controller";

test("while a store reviews the app, visitors see the review company, after one reload at most", () => {
  // Each new controller puts its own listener here when it subscribes.
  let tell = (_company: TenantProperties) => {};
  let isReviewActive = false;
  // Marks the review company as active, so the second, equal notice must not switch again.
  const switchCompany = vi.fn(() => (isReviewActive = true));
  const reload = vi.fn();
  vi.stubGlobal("location", { ...location, reload });
  provide(TenantConfigurationService, {
    getAndNotifyTenantProperties: (listener) => {
      tell = listener;
      return () => {};
    },
    isAppReviewTenantActive: () => isReviewActive,
    overwriteWithAppReviewTenantProperties: switchCompany,
  });
  const company = { appKey: "", tenantKey: "" };

  // Review is on from the first notice, so the switch needs no reload.
  new PublicHomeController();
  tell({ ...company, appReviewEnabled: true });
  tell({ ...company, appReviewEnabled: true });
  expect([reload.mock.calls.length, switchCompany.mock.calls.length]).toEqual([0, 1]);

  // Now review starts only after the page has opened: false, then true twice. The change brings
  // one reload, and the repeated notice no second.
  isReviewActive = false;
  const open = new PublicHomeController();
  tell({ ...company, appReviewEnabled: false });
  tell({ ...company, appReviewEnabled: true });
  tell({ ...company, appReviewEnabled: true });
  expect(reload).toHaveBeenCalledTimes(1);
  open.end();
});
