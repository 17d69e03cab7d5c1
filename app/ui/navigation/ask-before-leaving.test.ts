/*
 * Runs the real router with a guarded page, while stubs stand for the session, the popup and the
 * navigation. Each question stays open until the test calls its stored resolver, so further
 * attempts to leave can be made meanwhile.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { createApp, h } from "vue";
import { RouterView } from "vue-router";
import { appRouter } from "@/base/router/app-router";
import { UserService } from "@/base/session/user.service";
import { provide } from "@/registry";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { askBeforeLeaving, mayLeavePage } from "./ask-before-leaving";
import { NavigationService } from "./navigation.service";

/**
 * The guard keeps this object and notes its number when the page is entered, so raising the number
 * later looks like another sign-in.
 */
const user = { signInNumber: 1 };
const stay = vi.fn();
const edited = { hasChanges: false, reset: () => (edited.hasChanges = false) };
/** The questions that were asked, as what answers them. */
let questions: ((isSure: boolean) => void)[];

const page = (setup = () => {}) => ({ setup, render: () => null });
appRouter.addRoute({ path: "/settings", component: page(() => askBeforeLeaving(edited)) });
appRouter.addRoute({ path: "/:other", component: page() });
// Answering false cancels the navigation, and `push` still resolves. Whoever is sure is sent to
// the same target again.
appRouter.beforeEach((to) => mayLeavePage(() => void appRouter.push(to)));
const place = () => appRouter.currentRoute.value.path;

beforeEach(async () => {
  questions = [];
  stay.mockClear();
  provide(UserService, user);
  provide(NavigationService, { keepPlace: () => stay });
  const showReallyLeavePageQuestion = () =>
    new Promise<boolean>((resolve) => questions.push(resolve)) as never;
  provide(VlPopupService, { showReallyLeavePageQuestion });
  await appRouter.push("/start");
  createApp({ render: () => h(RouterView) })
    .use(appRouter)
    .mount(document.createElement("div"));
  await appRouter.push("/settings");
  // Set only after the page is entered, so that each test starts with a page that has something to
  // lose.
  edited.hasChanges = true;
});

test("who leaves a page with changes is asked once, and gets where he wanted to go first", async () => {
  await appRouter.push("/first");
  // A question is already open, so this attempt is refused without a second one and its target is
  // forgotten.
  await appRouter.push("/second");
  expect([place(), questions.length]).toEqual(["/settings", 1]);
  questions[0]!(true);
  await vi.waitFor(() => expect(place()).toBe("/first"));
  // Leaving has reset the changes. Even with new ones, the page now open has no guard, so nobody
  // is asked.
  edited.hasChanges = true;
  await appRouter.push("/third");
  expect(place()).toBe("/third");
});

test("who would rather stay is asked again the next time, unless his sign-in has ended", async () => {
  for (const count of [1, 2]) {
    await appRouter.push("/first");
    // The first round answers question 0, the second question 1, which exists only if the guard
    // asks afresh after a refusal.
    questions[count - 1]!(false);
    await vi.waitFor(() => expect(stay).toHaveBeenCalledTimes(count));
    expect([place(), edited.hasChanges]).toEqual(["/settings", true]);
  }
  user.signInNumber++;
  await appRouter.push("/first");
  expect(place()).toBe("/first");
});
