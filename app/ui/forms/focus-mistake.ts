import { nextTick } from "vue";

/** Leads to the first mistake that a form shows, which may have scrolled out of sight. */
export async function focusMistake(form?: Element | null): Promise<void> {
  await nextTick();
  form?.querySelector<HTMLElement>(".q-field--error :is(input, textarea, button)")?.focus();
}
