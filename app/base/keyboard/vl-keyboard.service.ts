import { appEvents } from "@/base/events/app-events";
import { Config } from "@/config";
import { onVisits } from "@/controller";
import { deviceKeyboard } from "@/device/keyboard";

declare module "@/base/events/app-events" {
  interface AppEvents {
    /** The keyboard is about to cover this many pixels of the page, counted from below. */
    "keyboard:will-show": { height: number };
    "keyboard:will-hide": void;
  }
}

/** The keyboard of phones. In a browser there is none to steer, and nothing happens. */
export class VlKeyboardService {
  private accessoryBarOwner?: object;

  /** Called once, at the start. */
  config(): void {
    deviceKeyboard.setAccessoryBar(false);
    deviceKeyboard.watch(
      (height) => {
        document.body.classList.add("vl-keyboard-open");
        appEvents.emit("keyboard:will-show", { height });
      },
      () => {
        document.body.classList.remove("vl-keyboard-open");
        appEvents.emit("keyboard:will-hide");
      },
    );
  }

  isKeyboardOpen(): boolean {
    return deviceKeyboard.isVisible();
  }

  closeKeyboard(): void {
    if (this.isKeyboardOpen()) deviceKeyboard.hide();
  }

  /** On iOS only a tap into a field may do that. */
  showKeyboard(): void {
    if (!Config.OS.isIOS && !this.isKeyboardOpen()) deviceKeyboard.show();
  }

  setKeyboardStyle(isDark: boolean): void {
    deviceKeyboard.setDark(isDark);
  }

  /**
   * Shows the bar with which the phone's own lists of choices are closed, until the answered function
   * is called. It belongs to the first who asks: the others change nothing meanwhile.
   */
  activateWorkaroundForHtmlSelects(): () => void {
    const owner = {};
    if (!this.accessoryBarOwner) {
      this.accessoryBarOwner = owner;
      deviceKeyboard.setAccessoryBar(true);
    }
    return () => {
      if (this.accessoryBarOwner !== owner) return;
      this.accessoryBarOwner = undefined;
      deviceKeyboard.setAccessoryBar(false);
    };
  }

  /** Keeps that bar for every visit of the page that is being set up. */
  handleHtmlSelectWorkaroundForPages(): void {
    let end = () => {};
    onVisits(
      () => (end = this.activateWorkaroundForHtmlSelects()),
      () => end(),
    );
  }
}
