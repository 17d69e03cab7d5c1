import { appEvents } from "@/base/events/app-events";
import { appRouter } from "@/base/router/app-router";
import { untilIdle } from "@/base/utils/until-idle";
import { Config } from "@/config";
import { dialogViews } from "@/ui/modal/catalogue-entry";

type Loader = () => Promise<unknown>;

/**
 * Fetches the code of every screen and dialog while the browser has nothing else to do: then they
 * open at once, also when the connection is gone. On phones all code is there.
 */
export function preloadScreens(): void {
  if (!Config.IsBuildTargetBrowser) return;
  appEvents.on("update-service:after-startup", async () => {
    const screens = appRouter.getRoutes().map(({ components }) => components?.default);
    const loaders = [...screens.filter((screen) => typeof screen === "function"), ...dialogViews()];
    for (const load of new Set(loaders as Loader[])) {
      await untilIdle();
      // Whoever needs it later asks again, and hears of a failure then.
      await load().catch(() => undefined);
    }
  });
}
