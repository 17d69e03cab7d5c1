import { expect, test } from "vitest";
import { UserCacheService } from "@/common/users/user-cache.service";
import { UserDataService } from "@/common/users/user-data.service";
import { UserSearchService } from "@/common/users/user-search.service";
import { provide } from "@/registry";
import { StatisticUserDialogController } from "./statistic-user-dialog.controller";

test("people whom the app has not met yet are listed with the others", async () => {
  const known = new Set(["tom"]);
  provide(UserCacheService, {
    isUserInCache: (id) => known.has(id),
    takeAll: async (records) => records.map(({ id }) => (known.add(id), id)),
    getCachedUser: (id) => ({ user: { id } }) as never,
  });
  provide(UserDataService, {
    loadUserVisibility: async (userIds) => userIds.map((id) => ({ id })) as never,
  });
  provide(UserSearchService, { mergeSearchResult: (ids) => ids.filter((id) => known.has(id)) });
  const parameters = {
    userIds: ["tom", "zoe"],
    headerTranslationKey: "common.label.user" as const,
  };
  const vm = new StatisticUserDialogController(parameters, () => undefined);
  vm.beforeEnter();
  await expect.poll(() => vm.userIds).toEqual(["tom", "zoe"]);
});
