import type { Component } from "vue";
import { appEvents } from "@/base/events/app-events";
import { warnOnReloadPage } from "@/base/utils/leave-page";
import { Live } from "@/live";
import { type Overlay, overlayStack } from "@/ui/overlay/overlay-stack";
import type { DialogContext } from "./dialog";

declare module "@/base/events/app-events" {
  interface AppEvents {
    /** Closes every dialog; at an automatic sign-out all but those that outlive it. */
    "close-all-modals": { automaticSignOut: true } | void;
  }
}

export interface ModalOpenOptions {
  /** A narrow window on large screens. */
  isNarrow?: boolean;
  cssClass?: string;
  /** Leaves the page behind the dialog undimmed. */
  hideBackdrop?: true;
  dontCloseOnAutomaticSignOut?: true;
  /** It opens and closes with its address: the browser's buttons need no help with it. */
  hasAddress?: true;
}

export type DialogAnimation = "slide-in-up" | "slide-in-right" | "fade-in";

interface Appearance extends ModalOpenOptions {
  view: Component;
  animation: DialogAnimation;
  whenClosed: (result: unknown) => void;
}

let dialogCount = 0;

/** One open dialog. It settles with the first result that it is closed with. */
export class OpenDialog extends Live implements DialogContext, Overlay {
  readonly id = dialogCount++;
  readonly titleId = `dialog-title-${this.id}`;
  controller: DialogContext["controller"];
  private element?: Element;
  private isClosed = false;
  isCutShort = false;
  private readonly endings = [
    overlayStack.add(this),
    warnOnReloadPage(() => Boolean(this.controller?.hasUnsavedChanges())),
  ];

  constructor(
    readonly parameters: object,
    readonly appearance: Appearance,
  ) {
    super();
  }

  closeModal = (result: unknown = null): void => {
    if (this.isClosed) return;
    this.isClosed = true;
    for (const end of this.endings.splice(0)) end();
    this.appearance.whenClosed(result);
  };

  dismiss(): void {
    if (this.controller) this.controller.cancel();
    else this.closeModal();
  }

  /** A tap beside the dialog closes it, but never loses what somebody typed. */
  tappedBeside(): void {
    if (this.controller?.hasUnsavedChanges()) this.controller.cancel();
    else this.closeModal();
  }

  signedOut(): void {
    if (!this.appearance.dontCloseOnAutomaticSignOut) this.cutShort();
  }

  /**
   * The view stands. Only from now on the dialog hears that all are to close, so that its controller
   * can ask that of the others.
   */
  shown(element: Element): void {
    if (this.isClosed) return;
    this.element = element;
    this.endings.push(
      appEvents.on("close-all-modals", (reason) => {
        const survives = reason?.automaticSignOut && this.appearance.dontCloseOnAutomaticSignOut;
        if (!survives) this.cutShort();
      }),
    );
    if (!element.contains(document.activeElement)) this.focus();
  }

  private cutShort(): void {
    this.isCutShort = !this.isClosed;
    this.closeModal();
  }

  focus(): void {
    const first = this.element?.querySelector<HTMLElement>("[data-autofocus]");
    const cancel = this.element?.querySelector<HTMLElement>("#cancel, #cancel1, #cancel2");
    overlayStack.focusIn(this, first ?? cancel);
  }
}
