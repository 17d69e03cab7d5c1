import { Config } from "@/config";
import { devicePush } from "./push";

/** Puts a number on the icon of the app, where the phone or browser has a place for it. */
export function showAppBadge(count: number): void {
  const shown = Config.IsBuildTargetBrowser
    ? navigator.setAppBadge?.(count)
    : devicePush.setBadge(count);
  shown?.catch(() => undefined);
}
