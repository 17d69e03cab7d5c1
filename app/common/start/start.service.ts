import { appEvents } from "@/base/events/app-events";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { UserService } from "@/base/session/user.service";
import { SplashScreenService } from "@/base/start/splash-screen.service";
import { BASE_CONFIG, Config, ENV } from "@/config";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";

/** What the first screen of a visit does, signed in or not. */
export class StartService {
  private readonly splash = inject(SplashScreenService);
  private readonly user = inject(UserService);
  /** What was last left. */
  private signInNumber?: number;
  private tenantKey: string | null = null;

  onAppStartLoggedIn(): void {
    this.splash.hide();
  }

  /** Every signed-out screen calls this each time it opens: a sign-out is over only then. */
  onAppStartLoggedOut(): void {
    this.splash.hide();
    Config.successfullyCompleted?.catch(() => this.reportBrokenStart());
    this.leave();
    this.user.userSignOutCompleted();
  }

  /** Visitors come back to these screens, and find what was there. */
  private leave(): void {
    const { signInNumber } = this.user;
    const { serverTenantKey } = BASE_CONFIG.settings;
    // At the first visit, the company is known only later.
    const isOfOther = this.tenantKey !== null && this.tenantKey !== serverTenantKey;
    const isOver = this.signInNumber !== signInNumber || isOfOther;
    Object.assign(this, { signInNumber, tenantKey: serverTenantKey });
    if (isOver) appEvents.emit("user:signout");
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
