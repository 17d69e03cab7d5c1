/*
 * Compares the running app with the minimum version in the tenant's properties and, when it is too
 * old, asks with a popup that depends on the platform and, on iOS, on the required store type. The
 * listener can be told several times, so `question` keeps the conversation in progress. The two
 * named store types on iOS end with one answer; the other cases loop, and their question stays for
 * as long as the app runs.
 */
import { t, tMarkup } from "@/base/language/texts";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { TenantProperties } from "@/base/tenant/tenant-properties";
import { isVersionOutdated } from "@/base/utils/versions";
import { Config } from "@/config";
import { backButton } from "@/device/back-button";
import { deviceBrowser } from "@/device/browser";
import { inject } from "@/registry";
import { VlPopupService } from "@/ui/popup/vl-popup.service";

/** Asks for the version that the company's back end needs at least. */
export function checkDeviceVersion(): void {
  if (Config.IsBuildTargetBrowser) return;
  let question: Promise<void> | undefined;
  inject(TenantConfigurationService).getAndNotifyTenantProperties((tenant) => {
    if (!isVersionOutdated(Config.AppVersion, tenant.requiredMinimalVersion)) return;
    // A further notification that comes while a question is open finds `question` set and opens
    // nothing. Once the question has ended, `finally` clears it, and the next notification can ask
    // again.
    question ??= askForUpdate(tenant).finally(() => (question = undefined));
  });
}

async function askForUpdate(tenant: TenantProperties): Promise<void> {
  const popups = inject(VlPopupService);
  if (!Config.OS.isIOS) {
    await insistOnUpdate(
      t("appconfig.notification.body.android.app_outdated"),
      t("common.label.play_store"),
      tenant.androidStoreURL,
    );
  } else if (tenant.requiredStoreType === "PUBLIC_STORE") {
    const wantsStore = await popups.confirm(
      t("appconfig.notification.title.switch_app_store"),
      tMarkup("appconfig.notification.body.switch_app_store"),
      t("common.label.app_store"),
    );
    if (wantsStore) openStore(tenant.iosStoreURL);
  } else if (tenant.requiredStoreType === "PRIVATE_STORE") {
    await popups.alert(
      t("appconfig.notification.title.switch_to_business_manager"),
      tMarkup("appconfig.notification.body.switch_to_business_manager"),
      t("common.button.ok_understand"),
    );
  } else {
    await insistOnUpdate(
      t("appconfig.notification.body.ios.app_outdated"),
      t("common.label.app_store"),
      tenant.iosStoreURL,
    );
  }
}

/**
 * Nothing else is left to do with this version: the message comes back whenever it is closed. The back
 * button of Android, which closes it, leaves the app.
 */
async function insistOnUpdate(body: string, storeName: string, storeUrl?: string): Promise<never> {
  const title = t("appconfig.notification.title.device.app_outdated");
  for (;;) {
    // The loop waits here for each answer. Confirming opens the store, closing on iOS does nothing
    // more, and in both cases the next turn shows the message again.
    if (await inject(VlPopupService).alert(title, body, storeName)) openStore(storeUrl);
    else if (!Config.OS.isIOS) void backButton.moveToBackground();
  }
}

function openStore(address?: string): void {
  // Without an address nothing opens.
  if (address) void deviceBrowser.openOutside(address);
}
