import { onDevice } from "./platform-ready";

/** The back button of Android. While somebody listens, it does nothing by itself. */
export const backButton = {
  onPress(listener: () => void): void {
    void onDevice(({ app }) => app.onBackButton(listener));
  },

  /** Leaves the app running behind the home screen of the phone. */
  async moveToBackground(): Promise<void> {
    await onDevice(({ app }) => app.moveToBackground());
  },
};
