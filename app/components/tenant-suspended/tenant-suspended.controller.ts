import { watch } from "vue";
import { t } from "@/base/language/texts";
import { appRouter } from "@/base/router/app-router";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { StartService } from "@/common/start/start.service";
import { SendEmailService } from "@/common/support/send-email.service";
import { BASE_CONFIG } from "@/config";
import { Controller } from "@/controller";
import { inject } from "@/registry";

/** Tells the people of a company whose account was switched off. */
export class TenantSuspendedController extends Controller {
  private readonly tenant = inject(TenantConfigurationService);

  constructor() {
    super();
    // Who reloads the page after the account was switched on again gets back in.
    watch(
      () => this.tenant.getTenantProperties().suspendedEnabled,
      (isSuspended) => {
        if (!isSuspended) void appRouter.push("/");
      },
      { immediate: true },
    );
  }

  override beforeEnter(): void {
    inject(StartService).onAppStartLoggedOut();
  }

  goBackToTenantSelection(): void {
    void appRouter.push({ name: "start" });
  }

  sendEmail(): void {
    void inject(SendEmailService).sendEmailWithUserData(
      BASE_CONFIG.settings.operatorContactEmail,
      t("tenant-suspended.label.emailSubject"),
    );
  }
}
