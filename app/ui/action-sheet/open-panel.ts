import { onPageChange } from "@/base/router/app-router";
import { Live } from "@/live";
import { type Overlay, overlayStack } from "@/ui/overlay/overlay-stack";

/** Something small that lies beside the control that opened it, in a SheetFrame, until it answers. */
export class OpenPanel<T> extends Live implements Overlay {
  private readonly endings = [overlayStack.add(this), onPageChange(() => this.close())];

  constructor(
    readonly control: Element | undefined,
    private readonly whenClosed: (result?: T) => void,
  ) {
    super();
  }

  close(result?: T): void {
    for (const end of this.endings.splice(0)) end();
    this.whenClosed(result);
  }

  dismiss(): void {
    this.close();
  }

  signedOut(): void {
    this.close();
  }
}

export const controlOf = (event: Event) => (event.currentTarget ?? event.target) as Element;
