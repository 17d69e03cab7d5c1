import { expect, test, vi } from "vitest";
import { appRouter } from "@/base/router/app-router";
import { DocumentCacheService } from "@/common/documents/document-cache.service";
import { EventCacheService } from "@/common/group-events/event-cache.service";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { UserCacheService } from "@/common/users/user-cache.service";
import { provide } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { GroupPageController } from "./group-page.controller";

const name = "home.main.group.members";
appRouter.addRoute({ name, path: "/group/members", component: {} });

test.each([
  ["the group that was open last", "g2", "/group/members?groupId=g2"],
  ["home where there was none", undefined, "home"],
])("an address without a group leads to %s", async (_, lastOpenedGroupId, place) => {
  const opened: string[] = [];
  vi.spyOn(appRouter, "replace").mockImplementation(async (to) => {
    opened.push(appRouter.resolve(to).fullPath);
  });
  provide(GroupCacheService, { lastOpenedGroupId, activeGroupWrapper: undefined });
  provide(NavigationService, {
    initSwipeBackFunction: () => undefined,
    replaceByHome: () => void opened.push("home"),
  });
  for (const cache of [EventCacheService, DocumentCacheService, UserCacheService]) {
    provide<object>(cache, {});
  }
  await appRouter.push({ name });
  const page = new GroupPageController();
  page.beforeEnter();
  expect(opened).toEqual([place]);
  page.beforeLeave();
});
