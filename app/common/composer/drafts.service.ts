import { appEvents } from "@/base/events/app-events";
import { Draft } from "./draft";

/** Hands out the one draft of each group, post and task. */
export class DraftsService {
  private readonly drafts = new Map<string, Draft>();

  constructor() {
    appEvents.on("user:signout", () => this.drafts.clear());
  }

  of(key: string): Draft {
    const draft = this.drafts.get(key) ?? new Draft(key);
    this.drafts.set(key, draft);
    return draft;
  }
}
