/*
 * Runs showTenant against the real router and a replaced tenant service, on fake time. The shared
 * setup describes a build without a company key of its own, where the address decides which screen
 * comes up; the last test gives the build a key and a cached company instead. The fake service
 * keeps its state in `known`: a successful load fills it, and loadTenant reads it after a failure
 * to see whether it must try again.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { NO_ANSWER, RequestFailure } from "@/base/requests/http-client";
import { appRouter } from "@/base/router/app-router";
import { UserService } from "@/base/session/user.service";
import { VlLocalSettings } from "@/base/storage/vl-local-settings";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { BASE_CONFIG } from "@/config";
import { provide } from "@/registry";
import { showTenant } from "./show-tenant";

const load = vi.fn<TenantConfigurationService["getTenantPropertiesFromServerViaTenantKey"]>();
const bakery = { appKey: "a", tenantKey: "bakery" };
let known: Partial<typeof bakery>;

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(BASE_CONFIG.features, "tenantKeyRequired", "get").mockReturnValue(true);
  vi.spyOn(BASE_CONFIG.settings, "serverTenantKey", "get").mockReturnValue(null);
  const addresses = { start: "/start", switch: "/switch", "delete-account": "/delete-account" };
  // The names count here, not the paths: loadTenant's helpers compare them with "start" and
  // STANDS_ALONE, which show_legal_terms meets by its prefix.
  for (const [name, path] of Object.entries({ ...addresses, show_legal_terms: "/legal/terms" })) {
    appRouter.addRoute({ name, path, component: {} });
  }
  known = {};
  // The reset also drops rejections that an earlier test queued and did not use up.
  load.mockReset().mockImplementation(async () => Object.assign(known, bakery));
  provide(TenantConfigurationService, {
    getTenantProperties: () => known as typeof bakery,
    getTenantPropertiesFromServerViaTenantKey: load,
  });
});
afterEach(() => {
  for (const { name } of appRouter.getRoutes()) if (name) appRouter.removeRoute(name);
});

async function visit(address: string): Promise<void> {
  // keyInAddress reads the hash, while the choice of screen reads the router's current route, so
  // both have to name the same address.
  location.hash = `#${address}`;
  await appRouter.push(address);
  showTenant();
  // showTenant returns before its loading is done. Ten milliseconds let the promises settle and
  // stay far below RETRY_DELAY, so no second attempt falls into a visit.
  await vi.advanceTimersByTimeAsync(10);
}

// With a key, only the start screen gives way to the switch screen. Without one, a screen that
// stands alone stays.
test.each([
  ["/start", "/start"],
  ["/start?tenantKey=bakery", "/switch?tenantKey=bakery"],
  ["/switch?tenantKey=bakery&showLogin=true", "/switch?tenantKey=bakery&showLogin=true"],
  ["/legal/terms", "/legal/terms"],
  ["/legal/terms?tenantKey=bakery", "/legal/terms?tenantKey=bakery"],
  ["/delete-account", "/delete-account"],
])("in an app for many companies, %s leads to %s", async (address, screen) => {
  await visit(address);
  expect(appRouter.currentRoute.value.fullPath).toBe(screen);
});

test("a company that could not be loaded is asked for again, until it is there", async () => {
  const failure = new RequestFailure(NO_ANSWER, undefined, {}, { method: "GET", url: "" });
  load.mockRejectedValueOnce(failure).mockRejectedValueOnce(failure);
  await visit("/switch?tenantKey=bakery");
  // The first attempt fails during the visit, the second after 10 seconds, and the third succeeds
  // after 20. The rest of the minute shows that no fourth one follows.
  await vi.advanceTimersByTimeAsync(60_000);
  expect(load).toHaveBeenCalledTimes(3);
  expect(known).toEqual(bakery);
});

test.each([
  { isSignedIn: false, shown: "corvane" },
  { isSignedIn: true, shown: "bakery" },
])("after an invitation to another company, signed in $isSignedIn: $shown", (visit) => {
  vi.spyOn(BASE_CONFIG.features, "tenantKeyRequired", "get").mockReturnValue(false);
  vi.spyOn(BASE_CONFIG.settings, "serverTenantKey", "get").mockReturnValue("corvane");
  const overwriteTenantPropertiesWithCachedTenantProperties = vi.fn();
  provide(TenantConfigurationService, { overwriteTenantPropertiesWithCachedTenantProperties });
  provide(VlLocalSettings, { getLastUsedTenantProperties: () => bakery });
  provide(UserService, { signedIn: () => visit.isSignedIn });
  // Nothing is awaited, because the cached company is written within the call itself.
  showTenant();
  // Signed in, the build's key is set aside and bakery, last used, remains; signed out, corvane
  // replaces it. The appKey is the build's in both cases.
  expect(overwriteTenantPropertiesWithCachedTenantProperties).toHaveBeenCalledWith({
    appKey: "corvane",
    tenantKey: visit.shown,
  });
});
