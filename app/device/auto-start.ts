import { onDevice } from "./platform-ready";

/** The setting with which some Android phones let an app run in the background. */
export const autoStart = {
  async hasSetting(): Promise<boolean> {
    return (await onDevice((bridge) => bridge.autoStart.hasSetting())) ?? false;
  },

  openSetting(): void {
    void onDevice((bridge) => bridge.autoStart.openSetting());
  },
};
