import { appEvents } from "@/base/events/app-events";
import type { Markup, MarkupActions, Wording } from "@/base/language/markup";
import { OpenOverlay } from "@/ui/overlay/open-overlay";

export interface PopupButton<T = unknown> {
  text: string;
  /** The main answer is filled, the others are outlined; a deleting one is red. */
  type?: "main" | "delete";
  /** Comes before the answer. The popup stays when it fails. */
  attempt?: () => Promise<boolean>;
  /** What the popup resolves with. */
  onTap?: () => T;
}

/** Five stars to answer with, between the words for the worst and the best. */
export interface StarScale {
  worst: string;
  best: string;
  onTap: (score: number) => void;
}

export interface PopupContent {
  title: Wording;
  body: Wording;
  /** A second, small part of the body. */
  details?: string;
  buttons: PopupButton[];
  isCaution?: boolean;
  /** Stands before the title: how something went can be seen from afar. */
  sign?: { icon: string; color: "positive" | "negative" };
  /** The questions that open a locked app lie over the lock, and nothing else does. */
  level?: "lock";
  /** Only an answer closes it, or the end of the sign-in: not Escape, and no other page. */
  mustBeAnswered?: true;
  cssClass?: string;
  /** What links with `data-action` in the body do. */
  actions?: MarkupActions;
  checkbox?: { label: string; isTicked: boolean };
  stars?: StarScale;
  input?: { type: "text" | "textarea" | "password"; label: string; value: string; after?: Markup };
}

/** One small question or message over everything else. Closed from outside, it resolves without value. */
export class OpenPopup extends OpenOverlay {
  constructor(
    readonly content: PopupContent,
    whenClosed: (result: unknown) => void,
  ) {
    super(whenClosed, content.level ?? "popups");
    this.dismissOn((close) => appEvents.on("close-all-popups", close));
  }

  get isPatient(): boolean {
    return true;
  }

  override dismiss(): void {
    if (!this.content.mustBeAnswered) super.dismiss();
  }

  override signedOut(): void {
    this.close();
  }

  async tap(button: PopupButton): Promise<void> {
    if (button.attempt && !(await button.attempt())) return;
    this.close(button.onTap?.());
  }
}
