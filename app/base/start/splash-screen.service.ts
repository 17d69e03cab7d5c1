import { Config } from "@/config";
import { splashScreen } from "@/device/splash-screen";

/** Time for the phone to draw the coloured status bar, before the splash screen uncovers it. */
const STATUS_BAR_DELAY = 200;

/** Keeps the phone's splash screen until the app is fit to be seen. */
export class SplashScreenService {
  private isStatusBarColored = false;
  private isWaiting = false;

  /** Also called where no company is known that could give the status bar a colour. */
  androidStatusBarBackgroundColorSet(): void {
    setTimeout(() => {
      this.isStatusBarColored = true;
      if (this.isWaiting) splashScreen.hide();
    }, STATUS_BAR_DELAY);
  }

  /** The first screen stands. */
  hide(): void {
    if (Config.OS.isAndroid && !this.isStatusBarColored) this.isWaiting = true;
    else splashScreen.hide();
  }
}
