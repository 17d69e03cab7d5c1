import { nextTick } from "vue";

/** Leads to the first mistake that a form shows, which may have scrolled out of sight. */
export async function focusMistake(form?: Element | null): Promise<void> {
  await nextTick();
  const mistakes = ".q-field--error :is(input, textarea, button), [aria-invalid=true]";
  form?.querySelector<HTMLElement>(mistakes)?.focus();
}
