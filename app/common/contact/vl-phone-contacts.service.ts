/*
 * Saves the tenant's title, support address and support phone as one contact on the device. The
 * answer of the device picks the message: success, missing permission, or an unexpected error,
 * which is also logged.
 */
import { t } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { Config } from "@/config";
import { saveDeviceContact } from "@/device/contacts";
import { inject } from "@/registry";
import { VlDateFormatService } from "@/ui/date/vl-date-format.service";
import { getWebOrigin } from "@/ui/links/app-links";
import { NotificationFactory } from "@/ui/notification/notification.factory";

/** Puts the company's support into the address book of the phone. */
export class VlPhoneContactsService {
  private readonly notifications = inject(NotificationFactory);
  private readonly dates = inject(VlDateFormatService);

  /** Does nothing in a browser, which has none. */
  async saveContact(): Promise<void> {
    if (Config.IsBuildTargetBrowser) return;
    // Read at each save and not kept in a field, so the contact gets the properties of that
    // moment.
    const tenant = inject(TenantConfigurationService).getTenantProperties();
    const { title = "", supportEmail, supportPhone } = tenant;
    // The time goes into the note, which tells apart contacts that were saved on different days.
    const savedAt = this.dates.formatDateAndTime(new Date(), { withYear: true });
    try {
      // A refused permission comes back as a false answer and gets its own message; what is thrown
      // ends in the catch.
      const isPermitted = await saveDeviceContact({
        familyName: title,
        note: `[${title} - ${savedAt}]`,
        workEmail: supportEmail,
        workPhone: supportPhone,
        url: getWebOrigin(),
      });
      if (isPermitted) this.saved(title);
      else this.refused();
    } catch (error) {
      vlRemoteLogger.error("VlPhoneContactsService: Error creating contact", error);
      void this.notifications.unexpectedError();
    }
  }

  /**
   * The name is the title that was saved as family name, so the message tells where to look in the
   * address book.
   */
  private saved(name: string): void {
    const text = t("contacts.notification.save_success_as", { name });
    this.notifications.success(text, undefined, { showTime: 3000 });
  }

  /**
   * The body comes first and the title second.
   */
  private refused(): void {
    void this.notifications.error(
      t("contacts.notification.body.no_permission"),
      t("contacts.notification.title.no_permission"),
    );
  }
}
