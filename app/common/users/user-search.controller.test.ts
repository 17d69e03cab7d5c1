/*
 * Runs the search controller on fake timers against stubbed search, session and navigation
 * services, so that the typing pause, the merging and the callbacks can be checked without a back
 * end. The first test takes one controller through typing on, a failed request and an emptied
 * field, and each step starts from the result that the step before has left. The second follows a
 * tap with and without a handler.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { RequestFailure } from "@/base/requests/http-client";
import { UserService } from "@/base/session/user.service";
import { provide } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { UserSearchController } from "./user-search.controller";
import { UserSearchService } from "./user-search.service";

const serverBasicSearch = vi.fn();
const navigateToRapidGroupWithUserId = vi.fn();
const onSearchResultChanged = vi.fn();

beforeEach(() => {
  vi.useFakeTimers();
  provide(UserSearchService, {
    serverBasicSearch,
    basicSearchInOwnGroups: () => ["known"],
    mergeSearchResult: (known, found) => [...known, ...found],
  });
  provide(UserService, { getUserId: () => "me" });
  provide(NavigationService, { navigateToRapidGroupWithUserId });
});

test("lists who is known and who is found, without the person who searches", async () => {
  serverBasicSearch.mockResolvedValue({ userIds: ["u1", "me"], fullCount: 30 });
  const props = { searchInput: "mü", filterUserHimself: true, onSearchResultChanged };
  const vm = new UserSearchController(props);
  void vm.search();
  await vi.advanceTimersByTimeAsync(300);
  // The controller holds this same object and reads it at each search, so changing it amounts to
  // typing on. The first question has waited 300 of its 400 ms and is replaced before it is sent.
  props.searchInput = "mül";
  void vm.search();
  await vi.advanceTimersByTimeAsync(400);
  expect(serverBasicSearch.mock.calls).toEqual([["mül"]]);
  // Merging gives known, u1 and me. Leaving out "me" also lowers the count: 30 - 1 = 29.
  expect(vm.result).toMatchObject({ userIds: ["known", "u1"], fullCount: 29 });
  expect(onSearchResultChanged).toHaveBeenLastCalledWith(2);

  const failure = new RequestFailure(0, undefined, {}, { method: "GET", url: "" });
  serverBasicSearch.mockRejectedValue(failure);
  props.searchInput = "müll";
  // The search must start before the clock moves. Awaited alone it would hang, because its pause
  // runs on fake time.
  await Promise.all([vm.search(), vi.advanceTimersByTimeAsync(400)]);
  expect(vm.searching.hasFailed).toBe(true);
  // A failed question brings no answer, so the two people found before stay listed.
  expect(vm.result?.userIds).toHaveLength(2);

  props.searchInput = "";
  await vm.search();
  expect(vm.result).toBeUndefined();
  expect(onSearchResultChanged).toHaveBeenLastCalledWith();
});

test("a tap opens the chat, unless the screen has other plans", () => {
  new UserSearchController({}).userClicked("u1");
  expect(navigateToRapidGroupWithUserId).toHaveBeenCalledWith("u1");

  const onUserClicked = vi.fn();
  new UserSearchController({ onUserClicked }).userClicked("u2");
  expect(onUserClicked).toHaveBeenCalledWith("u2");
  expect(navigateToRapidGroupWithUserId).toHaveBeenCalledTimes(1);
});
