/*
 * Asks the device where it is and holds the answer as live state for maps. While the device is
 * asked, `isLocating` is on and the former position is gone. A failure is turned into a message to
 * the person, not passed on to the caller.
 */
import { t } from "@/base/language/texts";
import { Config } from "@/config";
import { type LocationFailure, locateDevice } from "@/device/location";
import { Live } from "@/live";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import type { Position } from "./camera";

/** Where the person is, for maps that show it when he asks. */
export class CurrentPosition extends Live {
  isLocating = false;
  position?: Position;

  /** Answers nothing where nobody can tell; the person hears why. */
  async locate(): Promise<Position | undefined> {
    this.isLocating = true;
    // Without this, a failed attempt would answer with the position of an earlier one.
    this.position = undefined;
    try {
      this.position = await locateDevice();
    } catch (failure) {
      explain(failure as LocationFailure);
    } finally {
      this.isLocating = false;
    }
    return this.position;
  }
}

/**
 * Whatever is not "unavailable" counts as a missing permission, whose text differs between browser
 * and device.
 */
function explain(failure: LocationFailure): void {
  const notifications = inject(NotificationFactory);
  if (failure === "unavailable") {
    void notifications.error(
      t("common.notification.body.geolocation_position_unavailable"),
      t("common.notification.title.geolocation_position_unavailable"),
    );
    return;
  }
  void notifications.error(
    Config.IsBuildTargetBrowser
      ? t("common.notification.body.no_geolocation_permission.webapp")
      : t("common.notification.body.no_geolocation_permission.device"),
    t("common.notification.title.no_geolocation_permission"),
  );
}
