import { t } from "@/base/language/texts";
import { isCameraRefused } from "@/device/camera";
import { inject } from "@/registry";
import { NotificationFactory } from "./notification.factory";

/** After the camera has failed: answers whether the app may not use it, and tells how to allow that. */
export async function sayCameraRefused(): Promise<boolean> {
  const isRefused = await isCameraRefused();
  if (isRefused) {
    void inject(NotificationFactory).error(
      t("common.notification.body.no_camera_permission"),
      t("common.notification.title.no_camera_permission"),
    );
  }
  return isRefused;
}
