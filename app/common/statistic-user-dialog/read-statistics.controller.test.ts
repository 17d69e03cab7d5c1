/*
 * Opens the controller with three people, of whom tom has read, and follows how the two lists fill
 * and change. The user services are fakes: everybody is in the cache, and the audience loads
 * unless `hasFailed` is set.
 */
import { beforeEach, expect, test } from "vitest";
import { UserCacheService } from "@/common/users/user-cache.service";
import { UserDataService } from "@/common/users/user-data.service";
import { provide } from "@/registry";
import { type ReadStatistics, ReadStatisticsController } from "./read-statistics.controller";

let hasFailed: boolean;

beforeEach(() => {
  hasFailed = false;
  provide(UserCacheService, {
    isUserInCache: () => true,
    // The id doubles as the sort name, so the expected lists are simply alphabetical.
    getCachedUser: (id) => ({ user: { id }, smallProfile: { userSortName: id } }) as never,
    takeAll: async (records) => records.map(({ id }) => id),
  });
  provide(UserDataService, {
    loadUserVisibility: async (userIds) => {
      if (hasFailed) throw new Error("500");
      return userIds.map((id) => ({ id })) as never;
    },
  });
});

function open(statistics: Partial<ReadStatistics>) {
  const audience = [{ userIds: ["zoe", "tom", "mai"] }];
  const parameters = { readers: [{ userId: "tom" }], audience, ...statistics } as ReadStatistics;
  const vm = new ReadStatisticsController(parameters, () => undefined);
  vm.beforeEnter();
  return vm;
}

test("everybody is on one of the two lists, and changes sides when an owner says so", async () => {
  const vm = open({
    // Answers the whole list of readers, as the controller replaces its own with it.
    setRead: async (userId, isRead) => [
      { userId: "tom" },
      ...(isRead ? [{ userId, byUserId: "ada" }] : []),
    ],
  });
  // Polled, since the list is undefined until the audience has loaded.
  await expect.poll(() => vm.missingIds).toEqual(["mai", "zoe"]);
  await vm.setRead("mai", true);
  expect([vm.readerIds, vm.missingIds]).toEqual([["mai", "tom"], ["zoe"]]);
  // Tom's record has no `byUserId`, so he counts as having said it himself.
  expect([vm.isSaidByAnother("mai"), vm.isSaidByAnother("tom")]).toEqual([true, false]);
  await vm.setRead("mai", false);
  expect(vm.missingIds).toEqual(["mai", "zoe"]);
});

test("without an answer nobody is said not to have read it", async () => {
  hasFailed = true;
  const vm = open({ loadReaders: async () => [{ userId: "tom" }, { userId: "zoe" }] });
  await expect.poll(() => vm.loadingAudience.hasFailed).toBe(true);
  await expect.poll(() => vm.readerIds).toEqual(["tom", "zoe"]);
  // The readers still load, but with no audience mai is not listed as missing.
  expect(vm.missingIds).toBeUndefined();
});
