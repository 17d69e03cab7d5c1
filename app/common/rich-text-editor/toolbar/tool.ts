import type { RichText } from "../rich-text";

/** Something that a button of the toolbar does. */
export interface Tool {
  /** Names it for everybody, and for those who only hear it. */
  label: string;
  icon?: string;
  /** In the place of an icon, what is chosen now. */
  text?(text: RichText): string;
  /** Of what is on or off. */
  isOn?(text: RichText): boolean;
  isOff?(text: RichText): boolean;
  run(text: RichText, event: Event): unknown;
}
