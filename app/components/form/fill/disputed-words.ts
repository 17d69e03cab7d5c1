import { Live } from "@/live";
import { mayReplaceTexts } from "@/ui/forms/laid-over";
import { tellRefusal, wordsOf } from "./lost-words";
import type { SharedForm } from "./shared-form";

/** Of words that somebody else has rewritten meanwhile, the person says whose count. */
export class DisputedWords extends Live {
  private asking?: Promise<void>;

  constructor(
    private readonly edited: SharedForm,
    /** Nothing can be saved any more. */
    private readonly isOver: () => boolean,
    private readonly save: () => void,
  ) {
    super();
  }

  get isLeftOpen(): boolean {
    return this.edited.isDisputed && !this.asking;
  }

  settle(): Promise<void> {
    this.asking ??= this.ask().finally(() => (this.asking = undefined));
    return this.asking;
  }

  /** The others' words stay. His can be copied. */
  giveIn(): void {
    const words = this.edited.giveIn();
    tellRefusal("refused", wordsOf(words, words.items));
  }

  private async ask(): Promise<void> {
    if (!this.edited.isDisputed || this.isOver()) return;
    const isMine = await mayReplaceTexts();
    if (this.isOver()) return;
    if (isMine) this.edited.insist();
    else this.giveIn();
    this.save();
  }
}
