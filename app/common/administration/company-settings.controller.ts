/*
 * Keeps a draft of the company's record and lets it follow changes that arrive from elsewhere
 * while the page is open. Saving first fetches the record afresh, stops if a newer app has stored
 * it, and otherwise lays the draft's changes over the fresh record, so that what others saved
 * meanwhile is kept. Subclasses can add their own checks through `isValid`.
 */
import { t, tMarkup } from "@/base/language/texts";
import { EditedRecord } from "@/base/records/edited-record";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { TenantProperties } from "@/base/tenant/tenant-properties";
import { isVersionOutdated } from "@/base/utils/versions";
import { Config } from "@/config";
import { Controller } from "@/controller";
import { inject } from "@/registry";
import { askBeforeLeaving } from "@/ui/navigation/ask-before-leaving";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";

/** A page on which the company's record is edited, maybe while others do the same. */
export class CompanySettingsController extends Controller {
  protected readonly tenant = inject(TenantConfigurationService);
  private readonly notifications = inject(NotificationFactory);

  /**
   * Has to stand below `tenant`, since fields are initialised in their order.
   */
  readonly edited = new EditedRecord(this.tenant.getTenantProperties());
  isSaving = false;

  constructor() {
    super();
    askBeforeLeaving(this.edited);
    this.untilEnd(
      this.tenant.getAndNotifyTenantProperties((present) => this.edited.follow(present)),
    );
  }

  async save(): Promise<void> {
    this.edited.wasChecked = true;
    // A second click during a save ends here, before it could send the record twice.
    if (this.isSaving || !this.isValid()) return;
    this.isSaving = true;
    this.notifications.showWithSpinner(t("common.notification.save_progress"));
    try {
      await inject(ServerErrorService).told("CompanySettings: Error saving", this.store());
    } catch {
      // What was changed is still here.
    } finally {
      this.isSaving = false;
    }
  }

  cancel(): void {
    this.edited.wasChecked = false;
    this.edited.reset();
  }

  /** What keeps the page from being saved shows on it. */
  protected isValid(): boolean {
    return true;
  }

  private async store(): Promise<void> {
    const present = await this.tenant.refreshTenantProperties();
    const minimumAppVersion = present.frontendProperties?.lastSavedAppVersion;
    // The revision is ignored: 3.27.35 may save over 3.27.40, but 3.26 may not save over 3.27.
    // Without a stored version, nothing is refused.
    if (isVersionOutdated(Config.AppVersion, minimumAppVersion, true)) {
      // Refusing does not throw, so `save` ends normally, and the draft and `wasChecked` stay as
      // they are.
      this.refuse(minimumAppVersion);
      return;
    }
    await this.edited.save(() =>
      this.tenant.saveTenantProperties(signed(this.edited.layOver(present))),
    );
    this.edited.wasChecked = false;
    this.notifications.success();
  }

  /** A newer app may have stored what this one doesn't know. */
  private refuse(minimumAppVersion?: string): void {
    void this.notifications.error(
      tMarkup("appconfiguration.popup.body.app_version_outdated_to_save", {
        yourAppVersion: Config.AppVersion,
        minimumAppVersion,
      }),
      t("appconfiguration.popup.title.app_version_outdated_to_save"),
    );
  }
}

/**
 * Puts this app's version into the record, which later saves are compared with.
 * `frontendProperties` is built anew from these four fields, so a further one has to be named here
 * to be stored.
 */
function signed(record: TenantProperties): TenantProperties {
  const { headingFont, headingFontVariant, defaultFont } = record.frontendProperties ?? {};
  const lastSavedAppVersion = Config.AppVersion;
  return {
    ...record,
    frontendProperties: { lastSavedAppVersion, headingFont, headingFontVariant, defaultFont },
  };
}
