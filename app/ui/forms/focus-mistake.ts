import { nextTick } from "vue";

/**
 * Leads to the first mistake that a form shows, which may have scrolled out of sight. Of a question with several
 * parts, only some may be wrong.
 */
export async function focusMistake(form?: Element | null): Promise<void> {
  await nextTick();
  const field = ":is(input, textarea, select, button, [role=switch])";
  form
    ?.querySelector<HTMLElement>(
      `.q-field--error ${field}, ${field}[aria-invalid="true"], .is-wrong:not(:has(.is-wrong)) ${field}`,
    )
    ?.focus();
}
