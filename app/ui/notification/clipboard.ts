import { t } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { copyToClipboard } from "@/device/clipboard";
import { inject } from "@/registry";
import { NotificationFactory } from "./notification.factory";

/** Copies a text and tells the person what came of it. Answers whether it can be pasted. */
export async function copyTextToClipboard(text: string): Promise<boolean> {
  const notifications = inject(NotificationFactory);
  try {
    await copyToClipboard(text);
    notifications.success(t("common.notification.copied_to_clipboard_success"));
    return true;
  } catch (error) {
    vlRemoteLogger.error("Clipboard: Error copying a text", error);
    void notifications.unexpectedError();
    return false;
  }
}
