import type { Component } from "vue";
import { OpenPanel } from "@/ui/action-sheet/open-panel";

/** What a picker shows: a view, whose model is the value, and all else that the view is given. */
export interface PickerContent<T = unknown> {
  view: Component;
  label: string;
  value: T;
  properties: object;
}

/** An open picker. However it closes, it answers the value that it holds then. */
export class OpenPicker extends OpenPanel<unknown> {
  constructor(
    readonly content: PickerContent,
    control: Element | undefined,
    whenClosed: (value: unknown) => void,
  ) {
    super(control, whenClosed);
  }

  override dismiss(): void {
    this.close(this.content.value);
  }
}
