import { onDevice } from "./platform-ready";

/** The keyboard on the screen of a phone. */
export const deviceKeyboard = {
  isVisible(): boolean {
    return window.deviceBridge?.keyboard.isVisible ?? false;
  },

  show(): void {
    void onDevice(({ keyboard }) => keyboard.show());
  },

  hide(): void {
    void onDevice(({ keyboard }) => keyboard.hide());
  },

  /** Shows or hides the bar above the keys that closes a list of choices. */
  setAccessoryBar(isShown: boolean): void {
    void onDevice(({ keyboard }) => keyboard.setAccessoryBar(isShown));
  },

  setDark(isDark: boolean): void {
    void onDevice(({ keyboard }) => keyboard.setDark(isDark));
  },

  /** Tells how many pixels of the page it is about to cover, and when it is about to go. */
  watch(willShow: (height: number) => void, willHide: () => void): void {
    void onDevice(({ keyboard }) => {
      keyboard.onWillShow(willShow);
      keyboard.onWillHide(willHide);
    });
  },
};
