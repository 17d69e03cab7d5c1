/*
 * Joins the public area to two sources for as long as the controller lives: an event that asks for
 * the sign-in, and the notices about the tenant's properties. Each notice passes through
 * reviewIfAsked, which compares it with the one before and either does nothing, reloads the page
 * or puts the review tenant in place.
 */
import { appEvents } from "@/base/events/app-events";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { TenantProperties } from "@/base/tenant/tenant-properties";
import { RegistrationService } from "@/common/registration/registration.service";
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
    this.untilEnd(
      appEvents.on("navigation:sign-in-wanted", () => this.signIn()),
      this.tenant.getAndNotifyTenantProperties((now) => this.reviewIfAsked(now)),
    );
  }

  signIn(): void {
    void inject(RegistrationService).handleSignIn();
  }

  /** While the app stores review the app, visitors see the review company. */
  private reviewIfAsked(now: TenantProperties): void {
    // Read before the next line overwrites it. At the first notice there is nothing to compare, so
    // a review that is already on causes no reload; false and then true does, true and then true
    // does not.
    const wasOff = this.previous && !this.previous.appReviewEnabled;
    this.previous = now;
    if (!now.appReviewEnabled) return;
    if (wasOff) location.reload();
    else if (!this.tenant.isAppReviewTenantActive()) {
      this.tenant.overwriteWithAppReviewTenantProperties();
    }
  }
}
