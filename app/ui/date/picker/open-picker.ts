import type { Component } from "vue";
import { onPageChange } from "@/base/router/app-router";
import { Live } from "@/live";
import { type Overlay, overlayStack } from "@/ui/overlay/overlay-stack";

/** What a picker shows: a view, whose model is the value, and all else that the view is given. */
export interface PickerContent<T = unknown> {
  view: Component;
  label: string;
  value: T;
  properties: object;
}

let pickerCount = 0;

/** An open picker. However it closes, it answers the value that it holds then. */
export class OpenPicker extends Live implements Overlay {
  readonly id = pickerCount++;
  private readonly endings = [overlayStack.add(this), onPageChange(() => this.dismiss())];

  constructor(
    readonly content: PickerContent,
    readonly control: Element | undefined,
    private readonly whenClosed: (value: unknown) => void,
  ) {
    super();
  }

  dismiss(): void {
    if (this.endings.length === 0) return;
    for (const end of this.endings.splice(0)) end();
    this.whenClosed(this.content.value);
  }

  signedOut(): void {
    this.dismiss();
  }
}
