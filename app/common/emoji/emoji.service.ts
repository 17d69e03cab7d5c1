import { afterSignOut } from "@/base/session/sign-out";
import { wait } from "@/base/utils/wait";
import { Live } from "@/live";
import { controlOf, OpenPanel } from "@/ui/action-sheet/open-panel";

/** Lets people pick an emoji, in one picker for the whole app. Whoever opens it gets the emoji. */
export class EmojiService extends Live {
  picker?: OpenPanel<string>;
  private whenPicked?: (emoji: string) => void;

  constructor() {
    super();
    afterSignOut(() => void forgetRecentEmoji());
  }

  /** Answers nothing when the person picks none. */
  pickEmoji(event: Event): Promise<string | undefined> {
    return this.open(event);
  }

  /** Hands over one emoji after the other, until the person closes the picker. */
  async pickEmojis(event: Event, whenPicked: (emoji: string) => void): Promise<void> {
    await this.open(event, whenPicked);
    // The button gets the focus back first. Then whoever waits can take it.
    await wait(0);
  }

  picked(emoji: string): void {
    if (this.whenPicked) this.whenPicked(emoji);
    else this.picker?.close(emoji);
  }

  private open(event: Event, whenPicked?: (emoji: string) => void): Promise<string | undefined> {
    this.picker?.dismiss();
    this.whenPicked = whenPicked;
    return new Promise((resolve) => {
      this.picker = new OpenPanel(controlOf(event), (emoji) => {
        this.picker = undefined;
        resolve(emoji);
      });
    });
  }
}

/** The picker remembers by itself what somebody has used most. The next person begins with nothing. */
async function forgetRecentEmoji(): Promise<void> {
  for (const { name } of (await indexedDB.databases?.()) ?? []) {
    if (name?.startsWith("emoji-picker-element-")) indexedDB.deleteDatabase(name);
  }
}
