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
};
