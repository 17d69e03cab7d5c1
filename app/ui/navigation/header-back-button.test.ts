/*
 * Follows the header's back button through pages that are mounted and unmounted by hand, with fake
 * timers for its delays. `push` is replaced by one that only sets the current route, so navigating
 * renders nothing and a test decides itself when pages come and go. Swipes are made of two touch
 * events on the body.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { type App, createApp, h } from "vue";
import { appRouter } from "@/base/router/app-router";
import { UserService } from "@/base/session/user.service";
import { Config } from "@/config";
import { onVisits } from "@/controller";
import { inject, provide } from "@/registry";
import { NavigationService } from "./navigation.service";

appRouter.addRoute({ name: "home.main.group.messages", path: "/group", component: () => h("p") });
// The redirect is not followed here, because the replaced `push` only resolves its target; the
// route's own name can therefore be checked.
appRouter.addRoute({ name: "home.main.app.chats-and-groups", path: "/chats", redirect: "/" });

let navigation: NavigationService;

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(appRouter, "push").mockImplementation(async (to) => {
    appRouter.currentRoute.value = appRouter.resolve(to) as typeof appRouter.currentRoute.value;
  });
  provide(UserService, { signedIn: () => true });
  navigation = inject(NavigationService);
  Config.isMobileOrTablet = true;
});
afterEach(() => {
  Config.isMobileOrTablet = false;
});

/** Opens the page of a group, from which one goes up to the chats. */
function openPage(groupId = "g1"): App {
  // Swiping back asks this function where to go: from a group that is the chats, from anything
  // else nowhere.
  const setup = () => {
    navigation.initSwipeBackFunction(({ type }) =>
      type === "group" ? "chatsAndGroups" : undefined,
    );
    onVisits(() => navigation.pushGroupToHistory(groupId));
    return () => h("p");
  };
  const page = createApp({ setup });
  page.mount(document.createElement("div"));
  return page;
}

function swipe(right: number, down: number): void {
  const touch = (type: string, clientX: number, clientY: number) => {
    const touches = [{ clientX, clientY }];
    const event = new Event(type, { bubbles: true });
    document.body.dispatchEvent(Object.assign(event, { touches, changedTouches: touches }));
  };
  touch("touchstart", 100, 100);
  touch("touchend", 100 + right, 100 + down);
}

test("the button stays from one such page to the next, and goes with the last", () => {
  const { headerBackButton } = navigation;
  const first = openPage();
  expect(headerBackButton).toMatchObject({ isShown: true, isMenuDraggable: false });
  // The frame takes away the former page when the next one is there.
  const second = openPage();
  first.unmount();
  // Far longer than the delay of 100 ms for hiding, so a hiding still under way from the first
  // page would show.
  vi.advanceTimersByTime(1000);
  expect(headerBackButton.isShown).toBe(true);

  second.unmount();
  // After 100 ms the button goes, but the menu cannot be dragged until another 500 ms have passed,
  // 600 ms after the page was left.
  vi.advanceTimersByTime(100);
  expect(headerBackButton).toMatchObject({ isShown: false, isMenuDraggable: false });
  vi.advanceTimersByTime(500);
  expect(headerBackButton.isMenuDraggable).toBe(true);
});

test("a group that was opened from the menu keeps the menu button, on each of its pages", async () => {
  const before = openPage("g0");
  // The option belongs to this visit of g1: it has to hold for a second page of the same group
  // too, and end with the ordinary way to g2.
  await navigation.navigateToGroup("g1", { noBackButton: true });
  const page = openPage();
  // The new page is there before the former one goes, in the order in which the frame changes
  // them.
  before.unmount();
  vi.advanceTimersByTime(100);
  expect(navigation.headerBackButton.isShown).toBe(false);
  openPage().unmount();
  expect(navigation.headerBackButton.isShown).toBe(false);
  await navigation.navigateToGroup("g2");
  page.unmount();
  openPage("g2");
  expect(navigation.headerBackButton.isShown).toBe(true);
});

test("a swipe to the right leads up from a group, and not to the one before", async () => {
  await navigation.navigateToGroup("g1");
  await navigation.navigateToGroup("g2");
  const page = openPage("g2");
  // Neither swipe may lead away: the first is just too short at 79 px, the second long enough but
  // too slanted, with 90 px down for 100 to the right.
  swipe(79, 0);
  swipe(100, 90);
  expect(navigation.headerBackButton.isShown).toBe(true);
  swipe(100, 20);
  // Advances no time, but lets pending promises run, so that the navigation is done before the
  // check.
  await vi.advanceTimersByTimeAsync(0);
  expect(appRouter.currentRoute.value.name).toBe("home.main.app.chats-and-groups");

  page.unmount();
  // Put back by hand, so that a swipe that still worked after the page has gone would be seen to
  // change the route.
  appRouter.currentRoute.value = appRouter.resolve("/group") as typeof appRouter.currentRoute.value;
  swipe(100, 20);
  expect(appRouter.currentRoute.value.path).toBe("/group");
});
