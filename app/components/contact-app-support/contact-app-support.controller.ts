/*
 * Backs a dialog for getting help: it asks for the app's administrators on entering and offers
 * writing to support by e-mail. load() can be called again, and all its requests go through the
 * same question object.
 */
import { LatestQuestion } from "@/base/requests/latest-question";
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
  readonly question = new LatestQuestion();
  administratorIds?: string[];

  override beforeEnter(): void {
    void this.load();
  }

  async load(): Promise<void> {
    const result = await this.question.ask(() => inject(UserSearchService).getAllAppAdmins());
    // Without a result the list stays as it was. It is undefined until the first answer, which
    // differs from an empty list.
    if (result) this.administratorIds = result.userIds;
  }

  writeToSupport(): void {
    void inject(SendEmailService).sendFeedback();
  }
}
