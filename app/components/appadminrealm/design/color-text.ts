import type { TextKey } from "@/base/language/texts";

/** What somebody types as a colour, with nothing in it that can't be part of one: "#", and up to six digits. */
export function toColorText(typed: string): string {
  const digits = typed.replace(/[^\da-f]/gi, "").slice(0, 6);
  return digits && `#${digits}`;
}

/** While a colour is being typed, it is none. */
export const isColor = (text?: string | null): text is string => text?.length === 7;

export function mistakeOf(text?: string | null, isRequired = false): TextKey | undefined {
  if (isColor(text)) return undefined;
  if (text) return "common.error.minlength";
  return isRequired ? "common.error.required" : undefined;
}
