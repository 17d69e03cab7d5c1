import { appEvents } from "@/base/events/app-events";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { UserService } from "@/base/session/user.service";
import { SplashScreenService } from "@/base/start/splash-screen.service";
import { Config, ENV } from "@/config";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";

/** What the first screen of a visit does, signed in or not. */
export class StartService {
  private readonly splash = inject(SplashScreenService);

  onAppStartLoggedIn(): void {
    this.splash.hide();
  }

  /** Every signed-out screen calls this each time it opens: a sign-out is over only then. */
  onAppStartLoggedOut(): void {
    this.splash.hide();
    Config.successfullyCompleted?.catch(() => this.reportBrokenStart());
    appEvents.emit("user:signout");
    inject(UserService).userSignOutCompleted();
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
