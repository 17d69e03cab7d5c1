import { Live } from "@/live";
import { type Overlay, overlayStack } from "./overlay-stack";

let overlayCount = 0;

/** Lies over the page until it is answered or dismissed, its sign-in ends, or the page is another one. */
export abstract class OpenOverlay<T = unknown> extends Live implements Overlay {
  readonly id = overlayCount++;
  private readonly endings: (() => void)[];

  /** The stack asks for the level at once, before a subclass has fields of its own. */
  constructor(
    private readonly whenClosed: (result?: T) => void,
    readonly level?: Overlay["level"],
  ) {
    super();
    this.endings = [overlayStack.add(this)];
  }

  close(result?: T): void {
    // What it is closed with may have opened the next one in its place.
    if (this.endings.length === 0) return;
    for (const end of this.endings.splice(0)) end();
    this.whenClosed(result);
  }

  dismiss(): void {
    this.close();
  }

  signedOut(): void {
    this.dismiss();
  }

  /** Takes a subscription that ends with the overlay. */
  protected dismissOn(subscribe: (callback: () => void) => () => void): void {
    this.endings.push(subscribe(() => this.dismiss()));
  }
}
