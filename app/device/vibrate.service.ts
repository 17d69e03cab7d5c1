import { onDevice } from "./platform-ready";

/** Lets a phone be felt when it has taken something. */
export class VibrateService {
  async vibrateShort(): Promise<void> {
    await onDevice(({ platform, vibration }) =>
      platform === "ios" ? vibration.tick() : vibration.vibrate(100),
    );
  }
}
