import { appEvents } from "@/base/events/app-events";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { Config, ENV } from "@/config";
import { splashScreen } from "@/device/splash-screen";
import { inject } from "@/registry";

/** Time for the phone to draw the coloured status bar, before the splash screen uncovers it. */
const STATUS_BAR_DELAY = 200;

/** What the first screen of a visit does, signed in or not. */
export class StartService {
  private isStatusBarColored = false;
  private isSplashWaiting = false;

  onAppStartLoggedIn(): void {
    this.hideSplashScreen();
  }

  /** Every signed-out screen calls this each time it opens: a sign-out is over only then. */
  onAppStartLoggedOut(): void {
    this.hideSplashScreen();
    Config.successfullyCompleted?.catch(() => this.reportBrokenStart());
    appEvents.emit("user:signout");
  }

  /** Also called where no company is known that could give the status bar a colour. */
  androidStatusBarBackgroundColorSet(): void {
    setTimeout(() => {
      this.isStatusBarColored = true;
      if (this.isSplashWaiting) splashScreen.hide();
    }, STATUS_BAR_DELAY);
  }

  private hideSplashScreen(): void {
    if (Config.OS.isAndroid && !this.isStatusBarColored) this.isSplashWaiting = true;
    else splashScreen.hide();
  }

  private reportBrokenStart(): void {
    vlRemoteLogger.error("StartService: The start was not completed, there is a hidden failure");
    if (ENV.name !== "development") return;
    void inject(NotificationFactory).error(
      "Please update or install the app again.",
      "Something is wrong with the installed app.",
    );
  }
}
