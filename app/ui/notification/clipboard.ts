import { t } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { copyToClipboard } from "@/device/clipboard";
import { inject } from "@/registry";
import { NotificationFactory } from "./notification.factory";

/** Copies a text and tells the person what came of it. */
export async function copyTextToClipboard(text: string): Promise<void> {
  const notifications = inject(NotificationFactory);
  try {
    await copyToClipboard(text);
    notifications.success(t("common.notification.copied_to_clipboard_success"));
  } catch (error) {
    vlRemoteLogger.error("Clipboard: Error copying a text", error);
    void notifications.unexpectedError();
  }
}
