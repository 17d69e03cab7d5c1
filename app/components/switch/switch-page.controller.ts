import { appRouter } from "@/base/router/app-router";
import { StartService } from "@/common/start/start.service";
import { BASE_CONFIG, Config } from "@/config";
import { inject } from "@/registry";
import { SwitchController } from "./switch.controller";

/** The landing page of a company, for whoever is not signed in. */
export class SwitchPageController extends SwitchController {
  readonly canChooseCompany = BASE_CONFIG.features.tenantKeyRequired;

  constructor() {
    super({}, () => undefined);
  }

  override beforeEnter(): void {
    const { tenantKey, showLogin } = appRouter.currentRoute.value.query;
    if (!BASE_CONFIG.settings.serverTenantKey && !tenantKey) {
      this.goBackToTenantSelection();
      return;
    }
    inject(StartService).onAppStartLoggedOut();
    if (showLogin !== undefined) void this.openSigninOnce();
    else if (this.isWalkthroughDue()) void this.openWalkthrough();
  }

  goBackToTenantSelection(): void {
    void appRouter.push({ name: "start" });
  }

  /** Whoever comes back to the page has not asked for it again. */
  private async openSigninOnce(): Promise<void> {
    const { query } = appRouter.currentRoute.value;
    await appRouter.replace({ query: { ...query, showLogin: undefined } });
    await this.openSigninModal();
  }

  /** Devices show it once, where the build has one. */
  private isWalkthroughDue(): boolean {
    return (
      !Config.IsBuildTargetBrowser &&
      BASE_CONFIG.features.introWalkthrough.enabled &&
      !this.settings.getFeatureIntroWalkthroughAlreadySeen()
    );
  }

  private async openWalkthrough(): Promise<void> {
    await this.modals.showWalkthrough();
    this.settings.setFeatureIntroWalkthroughAlreadySeen(true);
  }
}
