/*
 * Checks when a map of people counts as having changed types, which is what keeps its locations
 * from being edited. The profile field has one value, a1, and the stored map already has the type
 * t1 for it.
 */
import { expect, test } from "vitest";
import { AppSystemService } from "@/base/tenant/app-system.service";
import { MapCacheService } from "@/common/maps/map-cache.service";
import type { MapRecord } from "@/common/maps/map-record";
import { UserDataService } from "@/common/users/user-data.service";
import { provide } from "@/registry";
import { AddOrEditMapController } from "./add-or-edit-map.controller";

test("locations wait for the map to be saved only where its types have changed", () => {
  const attributes = [{ multiSelectAttributeId: "a1", names: { en: "Sales" }, position: 1 }];
  const field = { customFieldId: "7", type: "multi-select", multiSelectAttributes: attributes };
  provide(AppSystemService, { getUserProfileCustomFields: () => [field] as never });
  provide(UserDataService, { loadUserVisibility: async () => [] });
  provide(MapCacheService, { getCachedMap: () => undefined });
  const map = {
    ...{ id: "m1", names: { en: "People" }, entries: [], userLocationEnabled: true },
    customFieldId: "7",
    types: [{ typeId: "t1", color: "#112233", multiSelectAttributeId: "a1" }],
  } as unknown as MapRecord;
  const vm = new AddOrEditMapController({ map }, () => undefined);

  // a1 is known through t1, so nothing is added and the ids stay "t1".
  vm.addMissingTypes();
  expect(vm.areTypesChanged).toBe(false);
  // Without a field, t1 falls away and nothing takes its place: the draft has no ids left, while
  // the stored map still has t1.
  vm.chooseProfileField("");
  expect([vm.draft.types, vm.areTypesChanged]).toEqual([[], true]);
});
