import { markRaw, onScopeDispose } from "vue";
import { Live } from "@/live";

/** Reads one text aloud, for as long as the screen stands that shows it. */
export class ReadingAloud extends Live {
  state: "silent" | "speaking" | "paused" = "silent";
  private utterance?: SpeechSynthesisUtterance;

  constructor() {
    super();
    onScopeDispose(() => this.stop());
  }

  static get isSupported(): boolean {
    return "speechSynthesis" in window;
  }

  /** Begins, pauses or goes on. */
  toggle(text: string, language: string): void {
    if (this.state === "speaking") {
      speechSynthesis.pause();
      this.state = "paused";
    } else if (this.state === "paused") {
      speechSynthesis.resume();
      this.state = "speaking";
    } else this.start(text, language);
  }

  start(text: string, language: string): void {
    const utterance = markRaw(new SpeechSynthesisUtterance(text));
    utterance.lang = language;
    // A text that was cut off ends, too, after the next one has begun.
    utterance.onend = utterance.onerror = () => {
      if (utterance === this.utterance) this.state = "silent";
    };
    this.utterance = utterance;
    // A paused voice would hold back the new text.
    speechSynthesis.cancel();
    speechSynthesis.resume();
    speechSynthesis.speak(utterance);
    this.state = "speaking";
  }

  stop(): void {
    if (this.state === "silent") return;
    this.utterance = undefined;
    this.state = "silent";
    speechSynthesis.cancel();
  }
}
