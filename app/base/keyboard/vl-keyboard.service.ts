import { appEvents } from "@/base/events/app-events";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { Config } from "@/config";
import { onVisits } from "@/controller";
import { deviceKeyboard } from "@/device/keyboard";
import { inject } from "@/registry";

declare module "@/base/events/app-events" {
  interface AppEvents {
    /** The keyboard is about to cover this many pixels of the page, counted from below. */
    "keyboard:will-show": { height: number };
    "keyboard:will-hide": void;
  }
}

/** Phones with keys of their own show only a row of suggestions, and do not tell of it. */
const MODELS_WITH_KEYS = /^BB[BEF]100/;
const SUGGESTIONS_HEIGHT = 40;
const FIELDS = "input, textarea, [contenteditable='true']";

/** Some phones take the keyboard away only a moment after the app is back. */
const REOPEN_DELAYS = [500, 1000];

/** The keyboard of phones. In a browser there is none to steer, and nothing happens. */
export class VlKeyboardService {
  /** How many lists of choices there are, which need the bar above the keys. */
  private htmlSelects = 0;
  private reopening: ReturnType<typeof setTimeout>[] = [];

  /** Called once, at the start. */
  config(): void {
    deviceKeyboard.setAccessoryBar(false);
    deviceKeyboard.watch(
      (height) => this.willShow(height),
      () => this.willHide(),
    );
    inject(VlUpdateService).onResumeOrOnline(() => this.reopenSoon());
    appEvents.on("external-view:opened", () => this.closeKeyboard());
    const hasKeys = () => MODELS_WITH_KEYS.test(Config.deviceModel ?? "");
    document.addEventListener("focusin", ({ target }) => {
      if (hasKeys() && (target as Element).matches(FIELDS)) makeRoom(SUGGESTIONS_HEIGHT);
    });
    document.addEventListener("focusout", () => hasKeys() && makeRoom(0));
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
   * Keeps the bar with which the phone's own lists of choices are closed, while the component that is
   * being set up shows one.
   */
  activateWorkaroundForHtmlSelects(): void {
    onVisits(
      () => {
        if (this.htmlSelects++ === 0) deviceKeyboard.setAccessoryBar(true);
      },
      () => {
        if (--this.htmlSelects === 0) deviceKeyboard.setAccessoryBar(false);
      },
    );
  }

  private willShow(height: number): void {
    this.stopReopening();
    document.body.classList.add("vl-keyboard-open");
    makeRoom(height);
    appEvents.emit("keyboard:will-show", { height });
  }

  private willHide(): void {
    document.body.classList.remove("vl-keyboard-open");
    makeRoom(0);
    appEvents.emit("keyboard:will-hide");
  }

  /** Whoever was writing when the phone was put away goes on where it was. */
  private reopenSoon(): void {
    this.stopReopening();
    if (!document.body.classList.contains("vl-keyboard-open")) return;
    this.reopening = REOPEN_DELAYS.map((delay) => setTimeout(() => this.showKeyboard(), delay));
  }

  private stopReopening(): void {
    for (const timer of this.reopening) clearTimeout(timer);
  }
}

/** Pages and dialogs end above the keyboard, so that what is written stays in sight. */
function makeRoom(height: number): void {
  const { style } = document.documentElement;
  if (height === 0) return void style.removeProperty("--vl-keyboard");
  // It covers also what is left free at the lower edge.
  style.setProperty("--vl-keyboard", `calc(${height}px - var(--vlSafeAreaBottom))`);
  document.activeElement?.scrollIntoView({ block: "nearest" });
}
