import { appEvents } from "@/base/events/app-events";
import { afterSignOut } from "@/base/session/sign-out";
import { deletedQuote } from "@/common/messages/system-message";
import { Draft } from "./draft";

/** Hands out the one draft of each group, post and task. */
export class DraftsService {
  private readonly drafts = new Map<string, Draft>();

  constructor() {
    afterSignOut(() => this.drafts.clear());
    // Somebody may be about to answer it.
    appEvents.on("message:deleted", ({ groupId, id }) => {
      const { quoteMessage } = this.of(groupId).message;
      if (quoteMessage?.id !== id) return;
      this.of(groupId).change({ quoteMessage: { ...quoteMessage, ...deletedQuote } });
    });
  }

  of(key: string): Draft {
    const draft = this.drafts.get(key) ?? new Draft(key);
    this.drafts.set(key, draft);
    return draft;
  }
}
