/*
 * Fills the recommendation texts with the app's name and a link, and hands them to the share
 * service without waiting for the outcome.
 */
import { t } from "@/base/language/texts";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { BASE_CONFIG } from "@/config";
import { inject } from "@/registry";
import { getWebBaseUrl } from "@/ui/links/app-links";
import { VlSocialShareService } from "./vl-social-share.service";

/** Lets people tell others of the app. */
export function recommendApp(): void {
  const { appName } = BASE_CONFIG.settings;
  const company = inject(TenantConfigurationService).getTenantProperties();
  // An empty `appInfosUrl` counts as unset too, because `||` falls back to the download page where
  // `??` would not.
  const appInfosUrl = company.appInfosUrl || `${getWebBaseUrl()}/download`;
  void inject(VlSocialShareService).share({
    text: t("mysettings.share_social.body", { appName, appInfosUrl }),
    subject: t("mysettings.share_social.subject", { appName }),
  });
}
