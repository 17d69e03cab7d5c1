import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { SendEmailService } from "@/common/support/send-email.service";
import { UserSearchService } from "@/common/users/user-search.service";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";

/** Whom people can ask when the app does not do what they expect. */
export class ContactAppSupportController extends DialogController {
  readonly hasSupportEmail = Boolean(
    inject(TenantConfigurationService).getTenantProperties().supportEmail,
  );
  administratorIds?: string[];
  hasFailed = false;

  override beforeEnter(): void {
    void this.load();
  }

  async load(): Promise<void> {
    this.hasFailed = false;
    try {
      this.administratorIds = (await inject(UserSearchService).getAllAppAdmins()).userIds;
    } catch {
      this.hasFailed = true;
    }
  }

  writeToSupport(): void {
    void inject(SendEmailService).sendFeedback();
  }
}
