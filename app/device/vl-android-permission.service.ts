import type { AndroidPermission } from "./bridge";
import { onDevice } from "./platform-ready";

/** Asks the user of an Android phone for what an app may do only with a permission. */
export class VlAndroidPermissionService {
  /** Answers whether the app has it now. Never fails. */
  async requestPermissionForAndroid6AndAbove(permission: AndroidPermission): Promise<boolean> {
    try {
      const isGranted = await onDevice(
        async ({ permissions }) =>
          (await permissions.has(permission)) || (await permissions.request(permission)),
      );
      return isGranted ?? false;
    } catch {
      return false;
    }
  }
}
