import { beforeEach, expect, test } from "vitest";
import { UserService } from "@/base/session/user.service";
import { VlBase64UrlService } from "@/base/session/vl-base64-url.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { CustomFieldConfig } from "@/base/tenant/tenant-properties";
import { inject, provide } from "@/registry";
import { ProfileFieldSearch, type SearchedArea } from "./profile-field-search";

/**
 * The ids follow from the order, starting at 1. Field 2 depends on option 34 of field 1, field 4
 * is protected, and field 5 has no option that could make it show.
 */
const FIELDS: Partial<CustomFieldConfig>[] = [
  { type: "multi-select" },
  { type: "text", visibility: { "1": ["34"] } },
  { type: "number" },
  { type: "text", readProtection: ["ADMIN_AND_SELF"] },
  { type: "text", visibility: { "1": [] } },
  { type: "longitude-latitude" },
];
let isAdmin: boolean;

beforeEach(() => {
  isAdmin = false;
  // The functions read the variable when called, so a test can change the role midway.
  provide(UserService, { hasRoleAdmin: () => isAdmin, hasRoleAdminOrSuperior: () => isAdmin });
  const fields = FIELDS.map((field, index) => ({
    customFieldId: String(index + 1),
    position: index,
    enabled: true,
    ...field,
  }));
  provide(TenantConfigurationService, {
    getTenantProperties: () => ({
      appKey: "a",
      tenantKey: "t",
      tenantConfigProfileFieldResponseList: fields as CustomFieldConfig[],
    }),
  });
});

test("a search asks only for what shows; a dependent field shows while it can apply", () => {
  const search = new ProfileFieldSearch();
  const shown = () => search.fields.map(({ customFieldId }) => customFieldId).join();
  expect(shown()).toBe("1,2,3,6");
  // Field 4 is hidden, so its value must not reach the criteria.
  Object.assign(search.values, { "1": "34", "2": "driver ", "3": "2.50", "4": "secret" });
  expect(search.criteria).toEqual({ custom1: "34", custom2: "driver", custom3: "2.5" });
  search.values["3"] = "many";
  expect(search.criteria).toMatchObject({ custom3: "many" });
  search.values["3"] = "2.5";
  // "345" contains "34" but is another id, so field 2 disappears together with its value.
  search.values["1"] = "345";
  expect(shown()).toBe("1,3,6");
  expect(search.criteria).toEqual({ custom1: "345", custom3: "2.5" });
  isAdmin = true;
  expect(shown()).toBe("1,3,4,6");
});

test("a place is asked for with its radius, and what was chosen for it is kept", () => {
  const search = new ProfileFieldSearch();
  const place = { googlePlaceId: "p1", latitude: 53.5, longitude: 10, displayName: "Hamburg" };
  const area: SearchedArea = { place, kilometers: 50 };
  search.values["6"] = JSON.stringify(area);
  const { custom6 } = search.criteria;
  // The 50 kilometers go out as 50,000 meters, without the name and id of the place.
  expect(JSON.parse(inject(VlBase64UrlService).decode(custom6!))).toEqual({
    latitude: 53.5,
    longitude: 10,
    distance: 50_000,
    type: "DISTANCE",
  });
  search.values["6"] = "";
  expect(search.criteria).toEqual({});
});
