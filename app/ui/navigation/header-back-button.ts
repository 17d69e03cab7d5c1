import { Config } from "@/config";
import { Live } from "@/live";

/** A page with the button that is entered within this time keeps it, so that it does not flicker. */
const HIDE_DELAY = 100;
/** The drag that left the page must not open the side menu. */
const DRAG_DELAY = 500;

/**
 * The back button that group and channel pages show in the header, in place of the menu button.
 * Meanwhile the side menu opens on demand only.
 */
export class HeaderBackButton extends Live {
  isShown = false;
  /** Whether dragging the page opens the side menu. */
  isMenuDraggable = true;
  private timer?: ReturnType<typeof setTimeout>;

  show(): void {
    clearTimeout(this.timer);
    this.isShown = true;
    this.isMenuDraggable = false;
    Config.doNotOpenSideMenuAutomatically = true;
  }

  hideSoon(): void {
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.hide(), HIDE_DELAY);
  }

  hide(): void {
    clearTimeout(this.timer);
    this.isShown = false;
    Config.doNotOpenSideMenuAutomatically = false;
    this.timer = setTimeout(() => (this.isMenuDraggable = true), DRAG_DELAY);
  }
}
