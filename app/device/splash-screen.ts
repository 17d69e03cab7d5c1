import { onDevice } from "./platform-ready";

/** The picture that the phone shows while the app starts. */
export const splashScreen = {
  hide(): void {
    void onDevice((bridge) => bridge.screen.hideSplash());
  },
};
