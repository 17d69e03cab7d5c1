import { appEvents } from "@/base/events/app-events";
import { FontService } from "@/base/fonts/font.service";
import { appRouter } from "@/base/router/app-router";
import { UserService } from "@/base/session/user.service";
import { untilIdle } from "@/base/utils/until-idle";
import { untilLoaded } from "@/base/utils/until-loaded";
import { noteTouch, untilUntouched } from "@/base/utils/until-untouched";
import { Config } from "@/config";
import { inject } from "@/registry";
import { dialogViews } from "@/ui/modal/catalogue-entry";

type Loader = () => Promise<unknown>;

/** How long the person has done nothing by then. */
const UNTOUCHED = 3000;
/** Of one file, before the next one has its turn. */
const MOST_FAILURES = 2;

/**
 * Fetches the code of every screen and dialog while neither the person nor the browser does anything:
 * then they open at once, also when the connection is gone. On phones all code is there.
 */
export function preloadScreens(): void {
  // Links of other pages and the browser's own buttons open screens, too.
  appRouter.beforeEach(noteTouch);
  appEvents.on("update-service:after-startup", async () => {
    noteTouch();
    const screens = appRouter.getRoutes().map(({ components }) => components?.default);
    await untilIdle();
    // When they come later, there is more on the screen to be set anew.
    await inject(FontService)
      .loadForeignLetters()
      .catch(() => undefined);
    if (!Config.IsBuildTargetBrowser) return;
    await untilIdle();
    styleFirstPlayer();
    if (inject(UserService).signedIn()) await loadSharedCode();
    const loaders = [...screens.filter((screen) => typeof screen === "function"), ...dialogViews()];
    for (const load of new Set(loaders as Loader[])) {
      await untilIdle();
      await untilUntouched(UNTOUCHED);
      await fetchAhead(load);
    }
  });
}

/** It comes with every screen of members, and the one that is opened next would wait for it. */
async function loadSharedCode(): Promise<void> {
  await untilIdle();
  await fetchAhead(() => import("@/components/chats/chats-and-groups.vue"));
  // What was being written in a group that goes can't wait for it.
  await fetchAhead(() => import("@/common/composer/lost-draft"));
}

/** Whoever opens what does not come hears of it then. */
async function fetchAhead(load: Loader): Promise<void> {
  await untilLoaded(load, MOST_FAILURES).catch(() => undefined);
}

/** With the first player, browsers read how they draw them. Somebody who scrolls past one would wait for it. */
function styleFirstPlayer(): void {
  const player = document.createElement("video");
  document.body.append(player);
  player.getBoundingClientRect();
  player.remove();
}
