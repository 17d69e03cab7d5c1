import { onPageChange } from "@/base/router/app-router";
import { OpenOverlay } from "@/ui/overlay/open-overlay";

/** Something small that lies beside the control that opened it, in a SheetFrame, until it answers. */
export class OpenPanel<T> extends OpenOverlay<T> {
  constructor(
    readonly control: Element | undefined,
    whenClosed: (result?: T) => void,
  ) {
    super(whenClosed);
    this.dismissOn(onPageChange);
  }
}

/** What was pressed. */
export const controlOf = (event: Event) => (event.currentTarget ?? event.target) as HTMLElement;
