import { appRouter } from "@/base/router/app-router";
import { Live } from "@/live";

/** Pixels. Smaller moves of a finger change nothing. */
const DISTANCE = 150;

/**
 * Whether somebody reads on down the page. What floats over it, such as a button that adds
 * something, shows only while that is not so: `v-show="!scroll.isScrolledDown"`.
 */
export class ScrollUtilService extends Live {
  isScrolledDown = false;
  private reference = 0;

  constructor() {
    super();
    // The scrolling part of a page comes and goes with it; its events pass here on their way down.
    document.addEventListener("scroll", (event) => this.scrolled(event.target as Node), {
      capture: true,
      passive: true,
    });
    appRouter.afterEach(() => this.manualShowElements());
  }

  /** Shows all again, wherever the page stands. */
  manualShowElements(): void {
    this.isScrolledDown = false;
    this.reference = 0;
  }

  private scrolled(scroller: Node): void {
    const page = scroller === document ? document.documentElement : (scroller as Element);
    if (scroller !== document && !page.classList.contains("content-aria")) return;
    const position = page.scrollTop;
    // A page that is opened somewhere down its length was not scrolled by anybody.
    if (this.reference === 0) this.reference = position;
    if (Math.abs(position - this.reference) <= DISTANCE) return;
    this.isScrolledDown = position > this.reference;
    this.reference = position;
  }
}
