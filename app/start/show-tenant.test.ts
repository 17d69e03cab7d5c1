import { beforeEach, expect, test, vi } from "vitest";
import { RequestFailure } from "@/common/requests/http-client";
import { UserService } from "@/common/sign-in/user.service";
import { VlLocalSettings } from "@/common/storage/local-settings.service";
import { TenantConfigurationService } from "@/common/tenant/tenant-configuration.service";
import type { TenantProperties } from "@/common/tenant/tenant-properties";
import { BASE_CONFIG } from "@/config";
import { provide } from "@/registry";
import { showTenant } from "./show-tenant";

const CORVANE: TenantProperties = { appKey: "corvane", tenantKey: "corvane" };
const BAKERY: TenantProperties = { appKey: "corvane", tenantKey: "bakery" };

beforeEach(() => {
  BASE_CONFIG.settings.serverTenantKey = "corvane";
});

test.each([
  { isSignedIn: false, shown: "corvane" },
  { isSignedIn: true, shown: "bakery" },
])("after an invitation to another company, signed in $isSignedIn: $shown", (visit) => {
  const overwriteTenantPropertiesWithCachedTenantProperties = vi.fn();
  provide(TenantConfigurationService, { overwriteTenantPropertiesWithCachedTenantProperties });
  provide(VlLocalSettings, { getLastUsedTenantProperties: () => BAKERY });
  provide(UserService, { signedIn: () => visit.isSignedIn });
  showTenant();
  expect(overwriteTenantPropertiesWithCachedTenantProperties).toHaveBeenCalledWith({
    ...BAKERY,
    tenantKey: visit.shown,
  });
});

test("a company that nobody could tell of at the first visit is asked for until it is there", async () => {
  vi.useFakeTimers();
  let known = {} as TenantProperties;
  const ask = vi
    .fn(async () => (known = CORVANE))
    .mockRejectedValueOnce(new RequestFailure(503, "", {}, { method: "GET", url: "" }))
    .mockRejectedValueOnce(new RequestFailure(0, "", {}, { method: "GET", url: "" }));
  provide(VlLocalSettings, { getLastUsedTenantProperties: () => undefined });
  provide(TenantConfigurationService, {
    getTenantProperties: () => known,
    getTenantPropertiesFromServerViaTenantKey: ask,
  });
  showTenant();
  await vi.advanceTimersByTimeAsync(20_000);
  expect(known).toBe(CORVANE);
  await vi.advanceTimersByTimeAsync(600_000);
  expect(ask).toHaveBeenCalledTimes(3);
});
