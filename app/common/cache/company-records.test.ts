/*
 * Checks how CompanyRecords loads, drops and reports records, using loaders whose calls and
 * answers the tests can count.
 */
import { expect, test, vi } from "vitest";
import { nextTick, reactive } from "vue";
import { UserService } from "@/base/session/user.service";
import { provide } from "@/registry";
import { CompanyRecords } from "./company-records";

test("what a company switches off goes at once and is not asked for, until it is there again", async () => {
  provide(UserService, { signInNumber: 1, signedIn: () => true });
  const company = reactive({ hasMaps: true });
  const load = vi.fn(async () => [{ id: "m1" }]);
  const onGone = vi.fn();
  const maps = new CompanyRecords("maps", { load, onGone, isIncluded: () => company.hasMaps });
  await maps.refresh();
  expect(maps.all).toHaveLength(1);

  company.hasMaps = false;
  await vi.waitFor(() => expect(onGone).toHaveBeenCalledWith(["m1"]));
  await maps.refresh();
  // With the part switched off, `refresh` still runs, but it gets an empty list before `load` is
  // reached, so the count stays at 1.
  expect([maps.all.length, load.mock.calls.length]).toEqual([0, 1]);

  company.hasMaps = true;
  await nextTick();
  await vi.waitFor(() => expect(maps.all).toHaveLength(1));

  maps.remove("m1");
  expect(onGone).toHaveBeenCalledTimes(2);
});

test("whoever is about to change a record has it as it is by then, also while a load is on its way", async () => {
  provide(UserService, { signInNumber: 1, signedIn: () => true });
  const answers = [[{ id: "m1", name: "Harbour" }], [{ id: "m1", name: "Harbour and yard" }]];
  const maps = new CompanyRecords("maps", { load: async () => answers.shift()! });
  void maps.refresh();
  // `loadPresent` has to ask again rather than join the load under way, which would give it the
  // first answer, "Harbour".
  expect(await maps.loadPresent("m1")).toMatchObject({ name: "Harbour and yard" });
});
