import { t, tMarkup } from "@/base/language/texts";
import type { EditedRecord } from "@/base/records/edited-record";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { TenantDataService } from "@/base/tenant/tenant-data.service";
import type { TenantProperties } from "@/base/tenant/tenant-properties";
import { succeeds } from "@/base/utils/succeeds";
import { isVersionOutdated } from "@/base/utils/versions";
import { Config } from "@/config";
import { inject } from "@/registry";
import { laidOver } from "@/ui/forms/laid-over";
import { AlreadyTold } from "@/ui/notification/already-told";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";

/** Saves settings, and says what came of it. Answers whether they are saved. */
export async function saveSettings(send: () => Promise<unknown>): Promise<boolean> {
  const notifications = inject(NotificationFactory);
  notifications.showWithSpinner(t("common.notification.save_progress"));
  const failure = "Administration: Error saving tenant properties";
  const saving = inject(ServerErrorService).told(failure, send());
  const isSaved = await succeeds(saving);
  // An error may have been said instead.
  if (isSaved && notifications.toast?.kind === "spinner") notifications.success();
  return isSaved;
}

/** The record of the company as others may have changed it a moment ago. */
export function loadCompany(): Promise<TenantProperties> {
  const { tenantKey } = inject(TenantConfigurationService).getTenantProperties();
  return inject(TenantDataService).getTenantPropertiesFromServerViaTenantKey(tenantKey);
}

/** Saves what was changed in the record of the company, laid over the record as it is by now. */
export function saveCompany(edited: EditedRecord<TenantProperties>): Promise<boolean> {
  const company = inject(TenantConfigurationService);
  const load = async () => {
    const present = await loadCompany();
    checkVersion(present);
    return present;
  };
  return saveSettings(async () => {
    const changed = signed(await laidOver(edited, load));
    await edited.save(() => company.saveTenantProperties(changed));
  });
}

/** An older app than the one that has saved last does not know all that it would write. */
function checkVersion({ frontendProperties }: TenantProperties): void {
  const minimumAppVersion = frontendProperties?.lastSavedAppVersion;
  const yourAppVersion = Config.AppVersion;
  if (!isVersionOutdated(yourAppVersion, minimumAppVersion, true)) return;
  void inject(NotificationFactory).error(
    tMarkup("appconfiguration.popup.body.app_version_outdated_to_save", {
      yourAppVersion,
      minimumAppVersion,
    }),
    t("appconfiguration.popup.title.app_version_outdated_to_save"),
  );
  throw new AlreadyTold("The app is too old");
}

/** Says which app has saved it. Of the properties that are the app's own, those that it doesn't know go. */
function signed(properties: TenantProperties): TenantProperties {
  const { headingFont, headingFontVariant, defaultFont } = properties.frontendProperties ?? {};
  const lastSavedAppVersion = Config.AppVersion;
  return {
    ...properties,
    frontendProperties: { lastSavedAppVersion, headingFont, headingFontVariant, defaultFont },
  };
}
