import {
  createRouter,
  createWebHashHistory,
  type RouteLocationNormalized,
  type RouteMap,
  START_LOCATION,
} from "vue-router";
import { wait } from "@/base/utils/wait";
import { Config } from "@/config";

/** What a screen is called in `routes/states.ts`. */
export type StateName = keyof RouteMap;

/** How far down each page was when it was left. */
const scrolledTo = new Map<string, number>();

/** The router of the app. Its addresses, rules and screens are added at the start. */
export const appRouter = createRouter({
  history: createWebHashHistory(),
  routes: [],
  scrollBehavior(to, from, saved) {
    if (from === START_LOCATION) return saved ?? false;
    if (to.path === from.path) return false;
    const top = scrolledTo.get(to.path) ?? 0;
    // To scroll, the browser lays out the new page, and then does so once more.
    const isThere = top === 0 && scrolledTo.get(from.path) === 0;
    return !isThere && { top };
  },
});

/**
 * An address that was typed, or that a link of a text leads to, is a place of its own. The router takes it
 * for the former one, and would not notice when somebody goes back from there.
 */
appRouter.options.history.listen((_to, from, { delta }) => {
  if (delta !== 0) return;
  const { state } = appRouter.options.history;
  Object.assign(state, { back: from, replaced: false, position: Number(state.position) + 1 });
  history.replaceState(state, "");
});

appRouter.afterEach((to, from, failure) => {
  // To ask at the start how far the page is scrolled would lay out what is about to be replaced.
  if (failure || from === START_LOCATION || to.path === from.path) return;
  scrolledTo.set(from.path, scrollY);
  // The screens of a frame end with it.
  if (to.matched[0] !== from.matched[0]) scrolledTo.clear();
});

/**
 * Answers when the first screen can be shown, or has failed. The router follows the address only from then
 * on: without this, what somebody enters before would be overwritten.
 */
export async function untilFirstScreen(): Promise<void> {
  const stop = appRouter.options.history.listen((to) => void appRouter.replace(to));
  await appRouter.isReady().catch(() => undefined);
  stop();
}

/** Calls whenever another page has opened, until the answered function is called. */
export function onPageChange(callback: () => void): () => void {
  return appRouter.afterEach((_to, _from, failure) => {
    if (!failure) callback();
  });
}

/** Where somebody is being led just now. */
let destination: RouteLocationNormalized | undefined;
appRouter.beforeEach((to) => {
  destination = to;
});
appRouter.afterEach((to) => {
  if (to === destination) destination = undefined;
});

export const isUnderway = () => destination !== undefined;

/**
 * Answers when nobody is on the way to another address any more. Whoever has just closed something to go
 * elsewhere is: a step of the history would call him back.
 */
export async function untilArrived(): Promise<void> {
  await wait(0);
  while (isUnderway()) {
    await new Promise<void>((resolve) => {
      const stop = appRouter.afterEach(() => {
        stop();
        resolve();
      });
    });
  }
}

let goneOnTo: RouteLocationNormalized | undefined;

/** Where somebody has gone who would now be called back. The next answer is another one. */
export function takePlaceGoneOnTo(): RouteLocationNormalized | undefined {
  const place = goneOnTo;
  goneOnTo = undefined;
  return place;
}

/** Leads a step back. The browser takes a moment for that: whoever has gone on by then stays where he is. */
export function stepBack(): void {
  const { fullPath } = appRouter.currentRoute.value;
  const stop = appRouter.options.history.listen((_to, _from, { delta }) => {
    if (delta === 0) return;
    stop();
    const place = destination ?? appRouter.currentRoute.value;
    if (place.fullPath !== fullPath) goneOnTo = place;
  });
  appRouter.back();
}

/** Makes the browser's back button come to us first, where it would leave the app at once. */
export function keepWayBack(): void {
  const { history: places } = appRouter.options;
  if (Config.IsBuildTargetBrowser && !history.state?.back) places.push(places.location);
}
