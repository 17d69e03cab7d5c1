import { nextTick } from "vue";
import { overlayStack } from "@/ui/overlay/overlay-stack";

/**
 * Leads to the first mistake that a form shows, which may have scrolled out of sight. Of a question with several
 * parts, only some may be wrong.
 */
export async function focusMistake(form?: Element | null): Promise<void> {
  await nextTick();
  const field = ":is(input, textarea, select, button, [role=switch])";
  const mistake = form?.querySelector<HTMLElement>(
    `.q-field--error ${field}, ${field}[aria-invalid="true"], .is-wrong:not(:has(.is-wrong)) ${field}`,
  );
  // A popup may have told of it, which would give the focus back to the button.
  if (mistake) overlayStack.goOnAt(mistake);
}
