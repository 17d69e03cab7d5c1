/*
 * Checks which protections AppSystemService opens to which viewer, and how it lists, creates,
 * deletes and renumbers profile fields. The session and the back end are faked, while the record
 * passes through the real TenantConfigurationService: `useFields` loads it from `backEnd`, and
 * AppSystemService reads its fields from there. The faked back end stores no changes, so a
 * deletion starts again from the three fields that `useFields` has set.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { setTable } from "@/base/language/texts";
import { UserService } from "@/base/session/user.service";
import { inject, provide } from "@/registry";
import { AppSystemService } from "./app-system.service";
import { TenantConfigurationService } from "./tenant-configuration.service";
import { TenantDataService } from "./tenant-data.service";
import type { CustomFieldConfig, Protection } from "./tenant-properties";

beforeEach(() => void vi.useFakeTimers());

/**
 * An empty protection is open to everybody. The last value is one that the type does not know: no
 * branch matches it, so it stays closed even to an administrator.
 */
const ALL: Protection[] = [[], ["ADMIN"], ["SUPERIOR"], ["ADMIN_AND_SELF"], ["OTHER" as "ADMIN"]];

test.each([
  { viewer: "a member", allows: [[]] },
  { viewer: "a member, as to himself", isSelf: true, allows: [[], ["ADMIN_AND_SELF"]] },
  { viewer: "a superior", isSuperior: true, allows: [[], ["SUPERIOR"]] },
  {
    viewer: "an administrator",
    isAdmin: true,
    allows: [[], ["ADMIN"], ["SUPERIOR"], ["ADMIN_AND_SELF"]],
  },
])("$viewer may what the company allows", ({ isAdmin, isSuperior, isSelf, allows }) => {
  provide(UserService, {
    hasRoleAdmin: () => Boolean(isAdmin),
    hasRoleAdminOrSuperior: () => Boolean(isAdmin || isSuperior),
    signedIn: () => true,
  });
  const system = inject(AppSystemService);
  // `filter` keeps the order of `ALL`, so `allows` has to list its protections in that order.
  const allowed = ALL.filter((one) => system.isProtectedButAllowedForCurrentUser(one, isSelf));
  expect(allowed).toEqual(allows);
});

const makeField = (id: string, position: number, enabled = true): CustomFieldConfig => ({
  customFieldId: id,
  position,
  enabled,
  names: { en: `Field ${id}` },
  type: "text",
  mandatory: false,
  unique: false,
  refId: false,
  multiFactorAuth: false,
});

/** The back end answers the whole list after each change, in any order. */
let backEnd: CustomFieldConfig[];
type Place = Pick<CustomFieldConfig, "customFieldId" | "position">;
const data = {
  getTenantPropertiesFromServerViaTenantKey: async () => ({
    appKey: "a",
    tenantKey: "t",
    tenantConfigProfileFieldResponseList: backEnd,
  }),
  createUserProfileCustomField: vi.fn(async (field: Omit<CustomFieldConfig, "customFieldId">) => [
    ...backEnd,
    { ...field, customFieldId: "new" },
  ]),
  deleteUserProfileCustomField: async ({ customFieldId }: CustomFieldConfig) =>
    backEnd.filter((field) => field.customFieldId !== customFieldId),
  reorderUserProfileCustomFields: vi.fn(async (order: Place[]) =>
    order.map(({ customFieldId, position }) => makeField(customFieldId, position)),
  ),
};

async function useFields(): Promise<AppSystemService> {
  for (const table of ["en", "en_tenant"]) setTable(table, {});
  backEnd = [makeField("c", 3, false), makeField("a", 1), makeField("b", 2)];
  provide(TenantDataService, data);
  await inject(TenantConfigurationService).getTenantPropertiesFromServerViaTenantKey("t");
  return inject(AppSystemService);
}

const idsOf = (fields: CustomFieldConfig[]) => fields.map(({ customFieldId }) => customFieldId);

test("profile fields come in their order and with their name, the disabled ones on request", async () => {
  const system = await useFields();
  expect(idsOf(system.getUserProfileCustomFields())).toEqual(["a", "b"]);
  const all = system.getUserProfileCustomFields(true);
  expect(all.map((field) => field.customFieldConfigDisplayName)).toEqual([
    "Field a",
    "Field b",
    "Field c",
  ]);
});

test("a changed list of fields counts at once, and a deleted field is gone whatever follows", async () => {
  const system = await useFields();
  const updated = vi.fn();
  appEvents.on("tenant-properties:updated", updated);

  await system.createUserProfileCustomField(makeField("", 0));
  // The disabled field counts too: three are known, so the new one gets 3 + 1 = 4 in place of the
  // 0 handed in.
  expect(data.createUserProfileCustomField.mock.lastCall?.[0].position).toBe(4);
  expect(idsOf(system.getUserProfileCustomFields())).toEqual(["a", "b", "new"]);

  await system.deleteUserProfileCustomField(backEnd[1]!);
  // Without "a", `backEnd` answers c at 3 and b at 2, which are sorted and then numbered from 1.
  // The faked answer to this has c enabled, so c is listed below without being asked for.
  expect(data.reorderUserProfileCustomFields).toHaveBeenLastCalledWith([
    { customFieldId: "b", position: 1 },
    { customFieldId: "c", position: 2 },
  ]);
  expect(idsOf(system.getUserProfileCustomFields())).toEqual(["b", "c"]);

  // The numbering fails once, after the deletion has been taken over: a stays at 1 and c at 3, and
  // the call still resolves.
  data.reorderUserProfileCustomFields.mockRejectedValueOnce(new Error("no"));
  await system.deleteUserProfileCustomField(backEnd[2]!);
  expect(idsOf(system.getUserProfileCustomFields(true))).toEqual(["a", "c"]);
  // One for the creation, two for the first deletion and its numbering, one for the second
  // deletion, whose numbering failed.
  expect(updated).toHaveBeenCalledTimes(4);
});
