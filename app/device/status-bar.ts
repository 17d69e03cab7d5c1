import { isVersionOutdated } from "@/base/utils/versions";
import { onDevice } from "./platform-ready";

/** The bar with the clock above the app. */
export const statusBar = {
  show(): void {
    void onDevice((bridge) => bridge.statusBar.show());
  },

  hide(): void {
    void onDevice((bridge) => bridge.statusBar.hide());
  },

  setBackgroundColor(color: string): void {
    void onDevice((bridge) => bridge.statusBar.setBackgroundColor(color));
  },

  /** Light signs stand on a dark bar. */
  setLightContent(isLight: boolean): void {
    void onDevice((bridge) => bridge.statusBar.setLightContent(isLight));
  },

  /** Before version 10, Android draws the app beneath the bar until the bar has been away once. */
  refreshOnOldAndroid(): void {
    void onDevice(({ platform, facts }) => {
      if (platform !== "android" || !isVersionOutdated(facts.osVersion, "10.0")) return;
      setTimeout(() => {
        this.hide();
        this.show();
      }, 3000);
    });
  },
};
