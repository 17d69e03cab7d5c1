import { appEvents } from "@/base/events/app-events";
import { Live } from "@/live";
import { controlOf, OpenPanel } from "@/ui/action-sheet/open-panel";

/** Lets people pick an emoji, in one picker for the whole app. Whoever opens it gets the emoji. */
export class EmojiService extends Live {
  picker?: OpenPanel<string>;

  constructor() {
    super();
    appEvents.on("user:signout", () => void forgetRecentEmoji());
  }

  /** Answers nothing when the person picks none. */
  pickEmoji(event: Event): Promise<string | undefined> {
    this.picker?.dismiss();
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
