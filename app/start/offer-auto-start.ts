import { t } from "@/base/language/texts";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { Config } from "@/config";
import { autoStart } from "@/device/auto-start";
import { inject } from "@/registry";
import { VlPopupService } from "@/ui/popup/vl-popup.service";

/** The first screen has its say before the question comes. */
const DELAY = 2000;

/** Some Android phones deliver push notifications only to apps that may run in the background. */
export function offerAutoStart(): void {
  if (!Config.OS.isAndroid) return;
  inject(VlUpdateService).afterStartup(() => setTimeout(() => void offer(), DELAY));
}

async function offer(): Promise<void> {
  if (!(await autoStart.hasSetting())) return;
  const { answer, wasAsked } = await inject(VlPopupService).confirmWithDoNotShowAgainOption(
    t("appconfig.notification.title.activate_autostart_permission_on_android"),
    t("appconfig.notification.body.activate_autostart_permission_on_android"),
    t("appconfig.notification.button_yes.activate_autostart_permission_on_android"),
    "doNotShowAndroidAutostartPermission",
    {
      cancelText: t("appconfig.notification.button_no.activate_autostart_permission_on_android"),
      rememberOnOk: true,
    },
  );
  if (wasAsked && answer) autoStart.openSetting();
}
