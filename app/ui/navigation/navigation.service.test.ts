/*
 * Drives the navigation service through its public methods and app events, and checks the
 * addresses it goes to, the stored history, the active items and the events it sends. Routes are
 * the app's own, but `push` is stubbed: it resolves the address, notes it in `visited` and sets
 * the current route, so no page opens. Each test starts with an empty `visited` and fake timers,
 * which stand still until a test advances them. Back and forward answer before the screen has
 * changed, so a test has to await `settled()` before it reads `visited`.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { VlKeyboardService } from "@/base/keyboard/vl-keyboard.service";
import { ActiveItems } from "@/base/router/active-items";
import { appRouter } from "@/base/router/app-router";
import { UserService } from "@/base/session/user.service";
import { storedEntry } from "@/base/storage/stored-entry";
import { inject, provide } from "@/registry";
import { states } from "@/routes/states";
import { NavigationService } from "./navigation.service";

for (const state of states) appRouter.addRoute(state);

/** The addresses that were gone to, in their order. */
let visited: string[];
let navigation: NavigationService;

/**
 * Advancing by nothing still runs timers that are due at once and lets pending promises go on.
 */
const settled = () => vi.advanceTimersByTimeAsync(0);
const places = () => storedEntry<{ id: string }[]>("navigationHistory").value?.map(({ id }) => id);

beforeEach(() => {
  vi.useFakeTimers();
  visited = [];
  // The stub runs no `afterEach` hooks, so a place is noted here only by the service's own
  // methods. `replace` is not stubbed and does run them.
  vi.spyOn(appRouter, "push").mockImplementation(async (to) => {
    const route = appRouter.resolve(to);
    visited.push(route.fullPath);
    appRouter.currentRoute.value = route as typeof appRouter.currentRoute.value;
  });
  // Has to come before the `inject` below: the service takes its user service while it is being
  // built.
  provide(UserService, { signedIn: () => true });
  navigation = inject(NavigationService);
});

test("back and forward go through the places, and a new one ends what lay ahead", async () => {
  // The second "m1" equals the last entry, so `record` does not add it: four calls leave three
  // maps after the dashboard.
  for (const id of ["m1", "m1", "m2", "m3"]) await navigation.navigateToMap(id);
  expect(places()).toEqual(["dashboard_dummy_id", "m1", "m2", "m3"]);

  expect(navigation.goBackInHistory()).toBe(true);
  await settled();
  navigation.goBackInHistory();
  await settled();
  navigation.goForwardInHistory();
  await settled();
  expect(visited.slice(-3)).toEqual(["/map/m2", "/map/m1", "/map/m2"]);

  // The current place is m2 at index 2, so `record` cuts off everything from index 3, which is m3,
  // before it adds "all". Going forward then finds no target and does nothing.
  await navigation.navigateToTaskContainer("all");
  navigation.goForwardInHistory();
  expect(places()).toEqual(["dashboard_dummy_id", "m1", "m2", "all"]);
});

test("going back first leaves what has opened in the page", async () => {
  await navigation.navigateToMap("m1");
  const leave = vi.fn();
  const end = navigation.openInnerPage(leave);
  expect(navigation.goBackInHistory()).toBe(true);
  await settled();
  expect([leave.mock.calls.length, visited]).toEqual([1, ["/map/m1"]]);
  // Calling `leave` does not take it off the stack, only `end` does. Without this line the next
  // step back would call `leave` a second time and stay on the map.
  end();
  navigation.goBackInHistory();
  await settled();
  expect([leave.mock.calls.length, visited.at(-1)]).toEqual([1, "/dashboard"]);
});

test("at the first place there is no way back, and the dashboard opens", async () => {
  await navigation.navigateToMap("m1");
  navigation.goBackInHistory();
  await settled();
  // The stub has set the current route to the dashboard, so the answer is no, although the
  // dashboard is opened once more. That opening also cuts off m1, which still lay ahead.
  expect(navigation.goBackInHistory()).toBe(false);
  await settled();
  expect(visited.at(-1)).toBe("/dashboard");
  expect(places()).toEqual(["dashboard_dummy_id"]);
});

test.each([
  { before: "/public/start", isOpen: true },
  { before: "/dashboard", isOpen: false },
])("a visitor who came from $before can go back there: $isOpen", ({ before, isOpen }) => {
  provide(UserService, { signedIn: () => false });
  const back = vi.spyOn(appRouter, "back").mockReturnValue();
  // The router keeps the address before the current one in `history.state.back`, and for visitors
  // the service reads only that.
  history.replaceState({ back: before }, "");
  // A new instance is needed, since the one from `beforeEach` took its user service when it was
  // built.
  expect(new NavigationService().goBackInHistory()).toBe(isOpen);
  expect(back).toHaveBeenCalledTimes(isOpen ? 1 : 0);
  expect(visited).toEqual([]);
});

test("a page that was gone back to keeps the way forward when it notes itself", async () => {
  await navigation.navigateToChannel("c1");
  await navigation.navigateToChannel("c2");
  navigation.goBackInHistory();
  await settled();
  // The page reports c1, which is already the current place, so `arrive` records nothing.
  // Recording it would cut off c2.
  navigation.navigateToChannelInternal("c1");
  navigation.goForwardInHistory();
  await settled();
  expect(visited.at(-1)).toBe("/content/c2");
});

test("a group that is gone leaves the history, which keeps the last thirty places", async () => {
  for (let id = 1; id <= 40; id++) await navigation.navigateToGroup(`g${id}`);
  // The dashboard and 40 groups make 41 entries. Each one above 30 pushes out the oldest, so the
  // dashboard and g1 to g10 are gone.
  expect(places()).toHaveLength(30);
  expect(places()?.at(0)).toBe("g11");

  appEvents.emit("group:clearcache", { groupId: "g39" });
  expect(places()?.slice(-2)).toEqual(["g38", "g40"]);

  await navigation.navigateToChatsAndGroups();
  await navigation.navigateToGroup("g41");
  await navigation.navigateToChatsAndGroups();
  // Without g41, its two neighbours are the same place side by side, and `drop` merges them into
  // one.
  appEvents.emit("group:clearcache", { groupId: "g41" });
  expect(places()?.slice(-2)).toEqual(["g40", "chatsAndGroups_dummy_id"]);
});

test("of group, channel and link one is active, and none in any other area", async () => {
  const active = inject(ActiveItems);
  await navigation.navigateToGroup("g1");
  expect(active).toMatchObject({ groupId: "g1", channelId: undefined });
  await navigation.navigateToChannel("c1");
  expect(active).toMatchObject({ groupId: undefined, channelId: "c1" });
  await navigation.navigateToExternalContent("l1");
  await navigation.navigateToGroup("g2");
  expect(active).toMatchObject({ groupId: "g2", linkId: undefined });
  await navigation.navigateToFavorites();
  expect(active).toMatchObject({ groupId: undefined });
});

test("an open keyboard goes before the screen changes", async () => {
  let isKeyboardOpen = true;
  const closeKeyboard = () => void (isKeyboardOpen = false);
  provide(VlKeyboardService, { isKeyboardOpen: () => isKeyboardOpen, closeKeyboard });
  // Not awaited, because the opening waits on a timer that only the next lines advance.
  void navigation.navigateToFormTemplate("f1");
  await vi.advanceTimersByTimeAsync(99);
  // The place is recorded before the wait for the keyboard, the address changes only after the
  // full 100 ms.
  expect([isKeyboardOpen, places()?.at(-1), visited]).toEqual([false, "f1", []]);
  await vi.advanceTimersByTimeAsync(1);
  expect(visited).toEqual(["/instance/f1/list"]);
});

test("the calendar hears what to show when it stands", async () => {
  const changed = vi.fn();
  appEvents.on("calendar:change-calendar", changed);
  await navigation.navigateToCalendar("k1,k2", "e1");
  expect(visited).toEqual(["/calendar?calendarIds=k1,k2&navigated=true&entryId=e1"]);
  // The event is sent from a timer that is set after the address has changed, so awaiting the
  // navigation alone does not bring it.
  expect(changed).not.toHaveBeenCalled();
  await settled();
  expect(changed).toHaveBeenCalledWith({ calendarId: "k1,k2" });
});

test("who goes back out of the administration is told to have left it", async () => {
  const moved = vi.fn();
  appEvents.on("app-admin-console-opened-or-closed", moved);
  await navigation.navigateInAppAdminRealm("app-admin.main.form-templates", { type: "survey" });
  navigation.goBackInHistory();
  await vi.advanceTimersByTimeAsync(100);
  // Opening a page with `navigateInAppAdminRealm` sends no event itself. Only a step back or
  // forward that crosses the border of the administration does, 100 ms later.
  expect(moved.mock.calls).toEqual([[{ opened: false }]]);
  navigation.goForwardInHistory();
  await vi.advanceTimersByTimeAsync(100);
  expect(moved).toHaveBeenLastCalledWith({ opened: true });
  expect(visited).toEqual([
    "/app-admin/form-templates/survey",
    "/dashboard",
    "/app-admin/form-templates/survey",
  ]);
});

test("who came to a page of the administration by its address gets back there", async () => {
  navigation.navigateToHome();
  // This runs the real hooks, so the service learns of the page from its address and records it
  // with its params, which the way back needs.
  await appRouter.replace("/app-admin/form-templates/survey");
  await navigation.navigateInAppAdminRealm("app-admin.main.channels");
  navigation.goBackInHistory();
  await settled();
  expect(visited.at(-1)).toBe("/app-admin/form-templates/survey");
});

// The type can outweigh the ids: a deleted event opens the messages, though its id is given. With
// no ids at all nothing is visited, so the first address is undefined.
test.each([
  [{ groupId: "g", eventId: "e" }, "/group/events?groupId=g&eventId=e"],
  [{ groupId: "g", eventId: "e", type: "EVENT_DELETED" }, "/group/messages?groupId=g"],
  [{ groupId: "g", memberId: "u" }, "/group/members?groupId=g"],
  [{ groupId: "g", memberId: "u", type: "MESSAGE_REACTION_NEW" }, "/group/messages?groupId=g"],
  [{ groupId: "g", galleryId: "d", type: "MESSAGE_DOCUMENT" }, "/group/documents?groupId=g"],
  [{ channelId: "c", articleId: "a" }, "/content/c?articleId=a"],
  [{ formTemplateId: "t", formId: "f" }, "/instance/t/list?formId=f"],
  [{ formId: "f" }, "/external/form?formId=f"],
  [{}, undefined],
])("a tap on the notification %o opens %s", async (push, address) => {
  appEvents.emit("push-notification:clicked", push);
  await settled();
  expect(visited[0]).toBe(address);
});

test("who is stopped on the way out is still where he was, with what lay ahead", async () => {
  for (const id of ["m1", "m2"]) await navigation.navigateToMap(id);
  navigation.goBackInHistory();
  await settled();
  // Has to be taken before the navigation, since it copies the entries, the position and the
  // active items as they are now.
  const stay = navigation.keepPlace();
  await navigation.navigateToGroup("g1");
  stay();
  expect(inject(ActiveItems)).toMatchObject({ mapId: "m1", groupId: undefined });
  expect(places()).toEqual(["dashboard_dummy_id", "m1", "m2"]);
  // Shows that the position is restored too, to 1. Had it stayed at 2, where g1 was, this step
  // would lead to m1.
  navigation.goBackInHistory();
  await settled();
  expect(visited.at(-1)).toBe("/dashboard");
});
