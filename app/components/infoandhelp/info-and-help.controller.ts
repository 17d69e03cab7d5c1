/*
 * Gathers the facts about the app and the signed-in person for a dialog, and starts rating and
 * sharing from there. The fixed texts are made once when the dialog is created, while the facts
 * are put together at each read from the current tenant and user.
 */
import { labelled } from "@/base/language/colon";
import { t } from "@/base/language/texts";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { VlPhoneNumberService } from "@/common/contact/vl-phone-number.service";
import { VlSocialShareService } from "@/common/sharing/vl-social-share.service";
import { AppRateService } from "@/common/store-rating/app-rate.service";
import { UserCacheService } from "@/common/users/user-cache.service";
import { BASE_CONFIG, Config, describeVersion } from "@/config";
import { inject } from "@/registry";
import { getWebOrigin } from "@/ui/links/app-links";
import { DialogController } from "@/ui/modal/dialog";

/** What people want to know of the app, and support asks them for. */
export class InfoAndHelpController extends DialogController {
  private readonly users = inject(UserCacheService);
  private readonly phones = inject(VlPhoneNumberService);
  private readonly tenant = inject(TenantConfigurationService);

  readonly appName = BASE_CONFIG.settings.appName;
  readonly isOnPhone = !Config.IsBuildTargetBrowser;
  readonly webVersion = labelled(t("mysettings.text.web_version_available_at"), getWebOrigin());

  rateApp(): void {
    void inject(AppRateService).rateOurApp();
  }

  shareWebVersion(): void {
    // One labelled text serves as both message and subject, so the address is there even where a
    // target shows only one of them.
    void inject(VlSocialShareService).share({ text: this.webVersion, subject: this.webVersion });
  }

  get facts(): { label: string; value: string }[] {
    const { tenantName = "" } = this.tenant.getTenantProperties();
    // Facts without a value are filtered out at the end, so each entry may give an empty text
    // instead of being left out by a condition. A build that requires no tenant key, for example,
    // shows no row for it.
    return [
      { label: t("mysettings.text.app_version"), value: describeVersion() },
      { label: t("mysettings.text.signed_in_as"), value: this.signedInAs ?? "" },
      {
        label: t("common.label.tenant_key"),
        value: BASE_CONFIG.features.tenantKeyRequired ? tenantName : "",
      },
    ].filter(({ value }) => value);
  }

  private get signedInAs(): string | undefined {
    const { user, smallProfile } = this.users.currentUser ?? {};
    // The mail address is shown only if the profile marks it as known; otherwise the phone number
    // stands in. With nobody signed in both objects are missing, and the number to format is
    // empty.
    if (smallProfile?.userEmailAddressIsKnown) return user?.email;
    return this.phones.getFormattedPhoneNumber(user?.mobilePhoneNumber ?? "");
  }
}
