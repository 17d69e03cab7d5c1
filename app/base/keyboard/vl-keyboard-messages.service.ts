import { appEvents } from "@/base/events/app-events";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { Config } from "@/config";
import { inject } from "@/registry";
import { VlKeyboardService } from "./vl-keyboard.service";

/** The place where somebody writes, and what is read above it. */
interface Composer {
  elements: HTMLElement[];
  /** By how many pixels they stand higher than without the keyboard. */
  lift: number;
  /** What is open over the composer. Meanwhile the keyboard belongs to that. */
  pausedBy: Set<object>;
}

/** Phones with keys of their own show only a row of suggestions, and do not tell of it. */
const MODELS_WITH_KEYS = /^BB[BEF]100/;
const SUGGESTIONS_HEIGHT = 40;

/** Some phones take the keyboard away only a moment after the app is back. */
const REOPEN_DELAYS = [500, 1000];

/** Keeps messages and comments in view, above the keyboard of a phone, while they are written. */
export class VlKeyboardMessagesService {
  private readonly keyboard = inject(VlKeyboardService);

  /** The last one counts: comments are written in a dialog above a chat. */
  private readonly composers: Composer[] = [];
  private reopening: ReturnType<typeof setTimeout>[] = [];
  private focusesTextareaOnBlur = false;

  constructor() {
    appEvents.on("keyboard:will-show", ({ height }) => {
      this.stopReopening();
      this.lift(height);
    });
    appEvents.on("keyboard:will-hide", () => {
      if (Config.OS.isAndroid) this.focusesTextareaOnBlur = false;
      this.lift(0);
    });
    appEvents.on("external-view:opened", () => {
      const endPause = this.pauseListener();
      const endWaiting = appEvents.on("external-view:closed", () => {
        endWaiting();
        endPause();
      });
    });
    inject(VlUpdateService).onResumeOrOnline(() => this.reopenSoon());
  }

  /** Moves a footer and the content above it with the keyboard. Answers how to end that. */
  initMessagesKeyboard(footer: HTMLElement, content?: HTMLElement): () => void {
    const elements = content ? [footer, content] : [footer];
    const composer: Composer = { elements, lift: 0, pausedBy: new Set() };
    this.composers.push(composer);
    if (MODELS_WITH_KEYS.test(Config.deviceModel ?? "")) {
      footer.addEventListener("focusin", () => this.lift(SUGGESTIONS_HEIGHT));
      footer.addEventListener("focusout", () => this.lift(0));
    }
    return () => {
      this.closeKeyboard();
      this.composers.splice(this.composers.indexOf(composer), 1);
    };
  }

  closeKeyboard(): void {
    this.focusesTextareaOnBlur = false;
    this.lift(0);
    this.keyboard.closeKeyboard();
  }

  /** Leaves the keyboard to what opens over the composer, until the answered function is called. */
  pauseListener(): () => void {
    if (!this.areListenersPaused()) this.closeKeyboard();
    const pausedBy = this.composers.at(-1)?.pausedBy;
    const pause = {};
    pausedBy?.add(pause);
    return () => void pausedBy?.delete(pause);
  }

  areListenersPaused(): boolean {
    return (this.composers.at(-1)?.pausedBy.size ?? 0) > 0;
  }

  /** Whether the text field takes the focus back when it loses it. */
  getFocusTextareaOnBlur(): boolean {
    return this.focusesTextareaOnBlur;
  }

  setFocusTextareaOnBlur(takesBack: boolean): void {
    this.focusesTextareaOnBlur = takesBack;
  }

  private lift(height: number): void {
    const composer = this.composers.at(-1);
    if (!composer || this.areListenersPaused()) return;
    composer.lift = height;
    for (const { style } of composer.elements) {
      style.transform = height > 0 ? `translateY(${-height}px)` : "";
    }
    document.body.classList.toggle("vl-messages-keyboard-open", height > 0);
  }

  private reopenSoon(): void {
    this.stopReopening();
    this.reopening = REOPEN_DELAYS.map((delay) => setTimeout(() => this.reopen(), delay));
  }

  private stopReopening(): void {
    for (const timer of this.reopening) clearTimeout(timer);
  }

  private reopen(): void {
    const isLifted = (this.composers.at(-1)?.lift ?? 0) > 0;
    if (isLifted && !this.areListenersPaused()) this.keyboard.showKeyboard();
  }
}
