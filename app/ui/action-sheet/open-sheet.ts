import type { Wording } from "@/base/language/markup";
import { OpenPanel } from "./open-panel";
import type { SheetPosition } from "./place-sheet";

export interface SheetButton<T = unknown> {
  text: string;
  icon?: string;
  iconColor?: string;
  /** Marks the current choice of a list. */
  isSelected?: boolean;
  /** Takes something away that does not come back: red, and apart from the others. */
  isNegative?: boolean;
  /** One sign, its icon or else its text, such as an emoji: several stand in one line. */
  isSign?: boolean;
  /** What the sheet resolves with. */
  onTap?: () => T;
}

/** Nothing where it isn't offered. */
export type Offer<T = unknown> = SheetButton<T> | false | undefined;

/** The buttons of a menu, of all that there could be. */
export const offered = <T>(offers: Offer<T>[]): SheetButton<T>[] =>
  offers.filter((offer): offer is SheetButton<T> => Boolean(offer));

export interface ActionSheetOptions<T = unknown> {
  title?: Wording;
  titleIcon?: string;
  buttons: SheetButton<T>[];
  position?: SheetPosition;
}

/** A short menu over the page, beside the control that opened it. Dismissed, it resolves without value. */
export class OpenSheet extends OpenPanel<unknown> {
  constructor(
    readonly options: ActionSheetOptions,
    control: Element | undefined,
    whenClosed: (result: unknown) => void,
  ) {
    super(control, whenClosed);
  }

  tap(button: SheetButton): void {
    this.close(button.onTap?.());
  }
}
