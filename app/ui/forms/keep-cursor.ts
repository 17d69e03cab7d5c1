import { nextTick, type ShallowRef, watch } from "vue";

const countDigits = (text: string) => text.replace(/\D/g, "").length;

/**
 * What is written anew while somebody is in it, such as a phone number, leaves the cursor among the same
 * digits. The browser would put it at the end.
 */
export function keepCursor(
  field: Readonly<ShallowRef<{ nativeEl: HTMLInputElement } | null>>,
  text: () => string,
): void {
  watch(text, async (written) => {
    const input = field.value?.nativeEl;
    if (!input || input !== document.activeElement || input.value === written) return;
    const { value, selectionStart, selectionEnd } = input;
    await nextTick();
    const placeOf = (former: number | null) => placeIn(input.value, value, former ?? value.length);
    input.setSelectionRange(placeOf(selectionStart), placeOf(selectionEnd));
  });
}

/** Digits are added in front, as those of the country: the ones behind the cursor tell where it is. */
export function placeIn(written: string, former: string, place: number): number {
  const behind = countDigits(former.slice(place));
  if (behind === 0) return written.length;
  if (behind === countDigits(former)) return written.search(/\d/);
  let next = written.length;
  while (next > 0 && countDigits(written.slice(next)) < behind) next--;
  // Before a blank, which would come back when it is deleted.
  return written.slice(0, next).trimEnd().length;
}
