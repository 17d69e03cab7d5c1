import { ColorService } from "@/base/colors/color.service";
import { SplashScreenService } from "@/base/start/splash-screen.service";
import { Config } from "@/config";
import { vlPlatformReady } from "@/device/platform-ready";
import { statusBar } from "@/device/status-bar";
import { inject } from "@/registry";

/** Colours that follow each other quickly must not make the status bar flicker. */
const STATUS_BAR_DELAY = 100;

let coloring: ReturnType<typeof setTimeout> | undefined;

/** Colours what surrounds the app: the frame of the browser, or the status bar of the phone. */
export function colorSurroundings(color: string): void {
  for (const meta of document.querySelectorAll<HTMLMetaElement>("meta[name=theme-color]")) {
    meta.content = color;
  }
  if (Config.IsBuildTargetBrowser) return;
  void vlPlatformReady().then(() => {
    clearTimeout(coloring);
    coloring = setTimeout(() => colorStatusBar(color), STATUS_BAR_DELAY);
  });
}

function colorStatusBar(color: string): void {
  statusBar.setLightContent(inject(ColorService).getContrastColor(color) === "white");
  if (!Config.OS.isAndroid) return;
  statusBar.setBackgroundColor(color);
  inject(SplashScreenService).androidStatusBarBackgroundColorSet();
}
