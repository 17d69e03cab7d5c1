import type { TextKey } from "@/base/language/texts";
import { Live } from "@/live";

/** What holds up a form that somebody fills in: its questions report it, by their ids. */
export class AnswerCheck extends Live {
  /** Somebody has tried to send it: what is missing shows. */
  wasTried = false;
  /** What was written there can't be taken. */
  readonly mistakes: Record<string, TextKey | undefined> = {};
  /** Files are on their way. */
  readonly uploads: Record<string, boolean> = {};

  get isUploading(): boolean {
    return Object.values(this.uploads).some(Boolean);
  }
}
