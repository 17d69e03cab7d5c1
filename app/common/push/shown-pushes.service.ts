import { appEvents } from "@/base/events/app-events";
import type { PushNotificationRecord } from "@/base/update/vl-update.service";
import { devicePush } from "@/device/push";

declare module "@/base/update/vl-update.service" {
  interface PushNotificationRecord {
    messageId?: string;
    taskContainerId?: string;
    taskId?: string;
    dispatchMappingId?: string;
    dispatchMappingEntryId?: string;
  }
}

/** What a phone still shows of what the person has read in the app meanwhile. */
export class ShownPushesService {
  private shown: PushNotificationRecord[] = [];

  constructor() {
    appEvents.on("push-notification:new", (push) => this.shown.push(push));
  }

  /** Takes those away that this is true of. */
  clear(isRead: (push: PushNotificationRecord) => unknown): void {
    for (const push of this.shown) {
      if (push.notId && isRead(push)) void devicePush.clear(push.notId).catch(() => undefined);
    }
    this.shown = this.shown.filter((push) => !isRead(push));
  }
}
