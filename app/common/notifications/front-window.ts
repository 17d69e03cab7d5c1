import { isInFront } from "@/base/update/is-in-front";
import { generateUuid } from "@/base/utils/generate-uuid";
import type { Notice } from "./notices.service";

/** Within this time, the other windows have answered. */
const ANSWER_TIME = 300;

interface Letter {
  id: string;
  /** Missing in the answer of the window that has taken it. */
  notice?: Notice;
}

interface Waiting {
  text: string;
  leave: () => void;
}

/** A person may have several windows open. Whichever hears of something leaves telling it to the one in front. */
export class FrontWindow {
  private readonly channel = new BroadcastChannel("vl-notices");
  private readonly waiting = new Map<string, Waiting>();

  constructor(show: (notice: Notice) => void) {
    this.channel.onmessage = ({ data: { id, notice } }: MessageEvent<Letter>) => {
      if (!notice) this.waiting.get(id)?.leave();
      else if (isInFront()) {
        show(notice);
        this.channel.postMessage({ id } satisfies Letter);
      } else this.leaveTo(id, notice.text);
    };
  }

  /** Answers whether there is another one that tells it. */
  async take(notice: Notice): Promise<boolean> {
    const id = generateUuid();
    const isTaken = new Promise<boolean>((resolve) => {
      this.waiting.set(id, { text: notice.text, leave: () => resolve(true) });
      setTimeout(() => resolve(false), ANSWER_TIME);
    });
    this.channel.postMessage({ id, notice } satisfies Letter);
    await isTaken;
    this.waiting.delete(id);
    return isTaken;
  }

  /** Of windows that hear the same at once, as when the line is back, only the one with the lowest id tells it. */
  private leaveTo(otherId: string, otherText: string): void {
    for (const [id, { text, leave }] of this.waiting) {
      if (text === otherText && otherId < id) leave();
    }
  }
}
