/*
 * Opens the dialog with three ids, of which only tom is known at first, and waits until the others
 * have been looked up.
 */
import { expect, test } from "vitest";
import { UserCacheService } from "@/common/users/user-cache.service";
import { UserDataService } from "@/common/users/user-data.service";
import { UserSearchService } from "@/common/users/user-search.service";
import { provide } from "@/registry";
import { StatisticUserDialogController } from "./statistic-user-dialog.controller";

test("people whom the app has not met yet are listed, and those who have left at the end", async () => {
  const known = new Set(["tom"]);
  provide(UserCacheService, {
    isUserInCache: (id) => known.has(id),
    noteLeft: () => undefined,
    // Marks the loaded people as known, so the second merge finds zoe as well.
    takeAll: async (records) => records.map(({ id }) => (known.add(id), id)),
    getCachedUser: (id) => ({ user: { id } }) as never,
  });
  provide(UserDataService, {
    // No record comes back for "gone", who thus never becomes known.
    loadUserVisibility: async (userIds) =>
      userIds.filter((id) => id !== "gone").map((id) => ({ id })) as never,
  });
  provide(UserSearchService, { mergeSearchResult: (ids) => ids.filter((id) => known.has(id)) });
  const parameters = {
    userIds: ["gone", "tom", "zoe"],
    headerTranslationKey: "common.label.user" as const,
  };
  const vm = new StatisticUserDialogController(parameters, () => undefined);
  vm.beforeEnter();
  await expect.poll(() => vm.userIds).toEqual(["tom", "zoe", "gone"]);
  // The title counts the ids that were passed in, including the one without a record.
  expect(vm.title).toMatch(/ 3$/);
});
