import { Live } from "@/live";

/** How much of a panel at the lower edge shows: its first lines, only its handle, all of it, or what it holds. */
export type PullUpState = "COLLAPSED" | "MINIMIZED" | "EXPANDED" | "EXPANDED_MEDIUM";

/** What the first tap does. */
export type PullUpBehavior = "HIDE" | "EXPAND";

interface Sizes {
  /** In pixels: all of the panel, and what shows of it when it is collapsed. */
  full: number;
  collapsed: number;
}

/** Where a panel stands that is pulled up from the lower edge. */
export class PullUp extends Live {
  /** How far it is pushed down from where all of it shows, in pixels. */
  offset = 0;
  /** It is as high as what it holds, and stands where it belongs. */
  fitsContent = false;
  isDragged = false;
  private wasTapped = false;
  private draggedFrom = 0;

  constructor(private sizes: Sizes) {
    super();
  }

  /** The window has another size: the panel stays in its state. */
  resize(sizes: Sizes, state: PullUpState): void {
    this.sizes = sizes;
    if (state !== "EXPANDED_MEDIUM") this.move(state, state);
  }

  /** The state that follows a tap. */
  tap(state: PullUpState, behavior: PullUpBehavior, isDateSelected: boolean): PullUpState {
    if (state === "EXPANDED") return "MINIMIZED";
    if (behavior === "EXPAND") return "EXPANDED";
    if (state !== "MINIMIZED") return "MINIMIZED";
    this.wasTapped = true;
    return isDateSelected ? "EXPANDED_MEDIUM" : "COLLAPSED";
  }

  /** Answers the state in which the panel is then: one that was put away comes back only by a tap. */
  move(state: PullUpState, before: PullUpState): PullUpState {
    const { full, collapsed } = this.sizes;
    const { wasTapped } = this;
    this.wasTapped = false;
    if (state === "EXPANDED_MEDIUM") {
      if (this.offset <= full - collapsed) return state;
      if (before === "MINIMIZED" && !wasTapped) return before;
    }
    this.fitsContent = state === "EXPANDED_MEDIUM";
    this.offset =
      { EXPANDED: 0, MINIMIZED: full, COLLAPSED: full - collapsed }[
        state as Exclude<PullUpState, "EXPANDED_MEDIUM">
      ] ?? full - collapsed;
    return state;
  }

  /** Its edge stays under the finger, however high it is at that time. */
  dragStart(height: number): void {
    this.isDragged = true;
    this.draggedFrom = this.fitsContent ? this.sizes.full - height : this.offset;
    this.fitsContent = false;
  }

  /** Dragging never changes the state. */
  drag(distance: number): void {
    const offset = Math.round(distance) + this.draggedFrom;
    this.offset = Math.min(this.sizes.full, Math.max(0, offset));
  }

  dragEnd(): void {
    this.isDragged = false;
  }
}
