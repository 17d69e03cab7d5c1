import { beforeEach, expect, test } from "vitest";
import { UserService } from "@/base/session/user.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { CustomFieldConfig } from "@/base/tenant/tenant-properties";
import { provide } from "@/registry";
import { ProfileFieldSearch } from "./profile-field-search";

const FIELDS: Partial<CustomFieldConfig>[] = [
  { type: "multi-select" },
  { type: "text", visibility: { "1": ["34"] } },
  { type: "number" },
  { type: "text", readProtection: ["ADMIN_AND_SELF"] },
  { type: "text", visibility: { "1": [] } },
];
let isAdmin: boolean;

beforeEach(() => {
  isAdmin = false;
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
  expect(shown()).toBe("1,2,3");
  Object.assign(search.values, { "1": "34", "2": "driver ", "3": "2.50", "4": "secret" });
  expect(search.criteria).toEqual({ custom1: "34", custom2: "driver", custom3: "2.5" });
  search.values["3"] = "many";
  expect(search.criteria).toMatchObject({ custom3: "many" });
  search.values["3"] = "2.5";
  search.values["1"] = "345";
  expect(shown()).toBe("1,3");
  expect(search.criteria).toEqual({ custom1: "345", custom3: "2.5" });
  isAdmin = true;
  expect(shown()).toBe("1,3,4");
});
