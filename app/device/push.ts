import type { PushNotificationRecord } from "@/base/update/vl-update.service";
import { onDevice } from "./platform-ready";

export interface PushRegistration {
  /** Stays the same for this phone. */
  deviceId: string;
  /** The address of the phone, for whoever sends to it. */
  token: string;
}

export interface PushPayload extends PushNotificationRecord {
  userHasClickedPushNotification?: boolean;
  /** Whether the app was in front when it arrived. */
  foreground?: boolean;
  /** How much is unread now. */
  count?: number;
}

/** The push service of the phone. */
export const devicePush = {
  register(): Promise<PushRegistration | undefined> {
    return onDevice(({ push }) => push.register());
  },

  async unregister(): Promise<void> {
    await onDevice(({ push }) => push.unregister());
  },

  onMessage(listener: (payload: PushPayload) => void): void {
    void onDevice(({ push }) => push.onMessage(listener));
  },

  async setBadge(count: number): Promise<void> {
    await onDevice(({ push }) => push.setBadge(count));
  },

  /** iOS takes away by itself what the person has seen in the app. */
  async clear(notId: string): Promise<void> {
    await onDevice(({ platform, push }) =>
      platform === "android" ? push.clear(notId) : undefined,
    );
  },

  /** The phone need not keep the app awake for this message any longer. */
  async finish(notId: string): Promise<void> {
    await onDevice(({ push }) => push.finish(notId));
  },
};
