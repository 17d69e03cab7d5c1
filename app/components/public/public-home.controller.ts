import { watch } from "vue";
import { appRouter } from "@/base/router/app-router";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { TenantProperties } from "@/base/tenant/tenant-properties";
import { RegistrationService } from "@/common/registration/registration.service";
import { BASE_CONFIG } from "@/config";
import { Controller } from "@/controller";
import { inject } from "@/registry";
import { SideMenuService } from "@/ui/side-menu/side-menu.service";

/** The frame around everything that a company shows to visitors. */
export class PublicHomeController extends Controller {
  private readonly tenant = inject(TenantConfigurationService);
  readonly menu = inject(SideMenuService);
  private previous?: TenantProperties;

  constructor() {
    super();
    watch(appRouter.currentRoute, () => this.keepTenantKeyInAddress(), { immediate: true });
    this.untilEnd(this.tenant.getAndNotifyTenantProperties((now) => this.reviewIfAsked(now)));
  }

  signIn(): void {
    void inject(RegistrationService).handleSignIn();
  }

  /** An address that somebody passes on leads to the same company. */
  private keepTenantKeyInAddress(): void {
    const { query, matched } = appRouter.currentRoute.value;
    const tenantKey = BASE_CONFIG.settings.serverTenantKey;
    if (query.tenantKey || !tenantKey || matched.length === 0) return;
    void appRouter.replace({ query: { ...query, tenantKey } });
  }

  /** While the app stores review the app, visitors see the review company. */
  private reviewIfAsked(now: TenantProperties): void {
    const wasOff = this.previous && !this.previous.appReviewEnabled;
    this.previous = now;
    if (!now.appReviewEnabled) return;
    if (wasOff) location.reload();
    else if (!this.tenant.isAppReviewTenantActive()) {
      this.tenant.overwriteWithAppReviewTenantProperties();
    }
  }
}
