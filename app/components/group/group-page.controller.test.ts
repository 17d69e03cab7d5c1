/*
 * Checks where the group page leads when its address is incomplete or names a user who does not
 * exist. The real router holds the address, while navigation, caches and notifications are
 * replaced, so that each way out leaves a trace. Each test sets the address first, then creates
 * the controller and calls beforeEnter, and ends with beforeLeave.
 */
import { expect, test, vi } from "vitest";
import { RequestFailure } from "@/base/requests/http-client";
import { appRouter } from "@/base/router/app-router";
import { DocumentCacheService } from "@/common/documents/document-cache.service";
import { EventCacheService } from "@/common/group-events/event-cache.service";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { GroupChangesService } from "@/common/groups/group-changes.service";
import { UserCacheService } from "@/common/users/user-cache.service";
import { provide } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { GroupPageController } from "./group-page.controller";

const name = "home.main.group.members";
// The tests push this route by its name, so it has to be registered before they run.
appRouter.addRoute({ name, path: "/group/members", component: {} });

test("an address that names nobody begins no chat", async () => {
  const replaceByHome = vi.fn();
  const startDirectMessage = vi.fn();
  const error = vi.fn();
  const gone = new RequestFailure(404, undefined, {}, { method: "GET", url: "" });
  provide(GroupCacheService, { activeGroupWrapper: undefined });
  provide(GroupChangesService, { startDirectMessage });
  provide(NavigationService, { initSwipeBackFunction: () => undefined, replaceByHome });
  provide(NotificationFactory, { showWithSpinner: vi.fn(), hide: vi.fn(), error });
  provide(UserCacheService, { refreshUser: () => Promise.reject(gone) });
  for (const cache of [EventCacheService, DocumentCacheService]) provide<object>(cache, {});
  await appRouter.push({ name, query: { userId: "nobody" } });
  const page = new GroupPageController();
  page.beforeEnter();
  // The lookup of the user fails asynchronously, so the test waits for the way home before it
  // counts the calls.
  await vi.waitFor(() => expect(replaceByHome).toHaveBeenCalled());
  expect([startDirectMessage.mock.calls.length, error.mock.calls.length]).toEqual([0, 1]);
  page.beforeLeave();
});

test.each([
  ["the group that was open last", "g2", "/group/members?groupId=g2"],
  ["home where there was none", undefined, "home"],
])("an address without a group leads to %s", async (_, lastOpenedGroupId, place) => {
  // Gathers both ways out, the router and the way home, so that comparing the whole list also
  // shows that just one was taken, and once.
  const opened: string[] = [];
  vi.spyOn(appRouter, "replace").mockImplementation(async (to) => {
    // Resolving turns whatever form of target was given into a full path that can be compared as
    // text.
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
  // Without a query, the address holds neither a user nor a group.
  await appRouter.push({ name });
  const page = new GroupPageController();
  page.beforeEnter();
  // Nothing is awaited after beforeEnter, so the way out has to be chosen before it returns.
  expect(opened).toEqual([place]);
  page.beforeLeave();
});
