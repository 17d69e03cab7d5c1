import type { Markup } from "@/base/language/markup";
import { onPageChange } from "@/base/router/app-router";
import { Live } from "@/live";
import { type Overlay, overlayStack } from "@/ui/overlay/overlay-stack";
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

export interface ActionSheetOptions<T = unknown> {
  title?: string | Markup;
  titleIcon?: string;
  buttons: SheetButton<T>[];
  position?: SheetPosition;
}

let sheetCount = 0;

/** A short menu over the page, beside the control that opened it. Dismissed, it resolves without value. */
export class OpenSheet extends Live implements Overlay {
  readonly id = sheetCount++;
  private readonly endings = [overlayStack.add(this), onPageChange(() => this.close())];

  constructor(
    readonly options: ActionSheetOptions,
    readonly control: Element | undefined,
    private readonly whenClosed: (result: unknown) => void,
  ) {
    super();
  }

  close(result?: unknown): void {
    // A button may have opened the next sheet in the place of this one.
    if (this.endings.length === 0) return;
    for (const end of this.endings.splice(0)) end();
    this.whenClosed(result);
  }

  dismiss(): void {
    this.close();
  }

  signedOut(): void {
    this.close();
  }

  tap(button: SheetButton): void {
    this.close(button.onTap?.());
  }
}
