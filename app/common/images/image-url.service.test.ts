/*
 * Checks the addresses that ImageUrlService builds: the token made from the time of the last
 * change, and the choice between the company's icon and the built-in one.
 */
import { expect, test } from "vitest";
import { BaseUrl } from "@/base/requests/base-url";
import { liveData } from "@/base/storage/stored-entry";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { inject, provide } from "@/registry";
import { ImageUrlService } from "./image-url.service";

// 1704067200000 is the start of 2024 in UTC, in milliseconds. A text and a number for one moment
// must give one token, or caches would hold the same picture twice.
test.each([
  ["2024-01-01T00:00:00Z", "1704067200000"],
  [1704067200000, "1704067200000"],
  [undefined, "unknown"],
])("the address of a picture changes with the time of its last change: %s", (time, token) => {
  const address = inject(ImageUrlService).profileAvatar("u3", time);
  expect(address).toBe(`${BaseUrl.image}user/u3/avatar?last_modified=${token}`);
});

test("the company's icon stands in for the app's, except where the app stores review it", () => {
  const company = { appKey: "corvane", tenantKey: "corvane", iconURL: "https://own.example/icon" };
  provide(TenantConfigurationService, { getTenantProperties: () => company });
  const urls = inject(ImageUrlService);
  expect(urls.tenantAppIconSmall()).toBe(company.iconURL);
  expect(urls.tenantAppIconSmall(true)).toMatch(/^images\/logo\.png\?cache=\d/);

  // Set after the service was made: the choice has to be worked out at each call.
  liveData.appReviewTenantProperties = {};
  expect(urls.tenantAppIconBig()).toMatch(/^images\/logo--splash\.png\?cache=\d/);
});
