import { appEvents } from "@/base/events/app-events";
import type { Markup, MarkupActions } from "@/base/language/markup";
import { Live } from "@/live";
import { type Overlay, overlayStack } from "@/ui/overlay/overlay-stack";

export interface PopupButton<T = unknown> {
  text: string;
  /** The main answer is filled, the others are outlined; a deleting one is red. */
  type?: "main" | "delete";
  /** What the popup resolves with. */
  onTap?: () => T;
}

export interface PopupContent {
  title: string | Markup;
  body: string | Markup;
  /** A second, small part of the body. */
  details?: string;
  buttons: PopupButton[];
  isCaution?: boolean;
  /** The questions that open a locked app lie over the lock, and nothing else does. */
  level?: "lock";
  cssClass?: string;
  /** What links with `data-action` in the body do. */
  actions?: MarkupActions;
  checkbox?: { label: string; isTicked: boolean };
  input?: { type: "text" | "password"; label: string; value: string; after?: Markup };
}

let popupCount = 0;

/** One small question or message over everything else. Closed from outside, it resolves without value. */
export class OpenPopup extends Live implements Overlay {
  readonly id = popupCount++;
  private readonly endings: (() => void)[];

  constructor(
    readonly content: PopupContent,
    private readonly whenClosed: (result: unknown) => void,
  ) {
    super();
    this.endings = [overlayStack.add(this), appEvents.on("close-all-popups", () => this.close())];
  }

  get level() {
    return this.content.level ?? "popups";
  }

  close(result?: unknown): void {
    for (const end of this.endings.splice(0)) end();
    this.whenClosed(result);
  }

  dismiss(): void {
    this.close();
  }

  signedOut(): void {
    this.close();
  }

  tap(button: PopupButton): void {
    this.close(button.onTap?.());
  }
}
