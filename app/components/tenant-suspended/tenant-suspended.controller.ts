import { SendEmailService } from "@/common/contact/send-email.service";
import { t } from "@/common/language/texts";
import { appRouter } from "@/common/navigation/app-router";
import { StartService } from "@/common/start/start.service";
import { BASE_CONFIG } from "@/config";
import { Controller } from "@/controller";
import { inject } from "@/registry";

/** Tells the people of a company whose account was switched off. */
export class TenantSuspendedController extends Controller {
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
