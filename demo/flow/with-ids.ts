/*
 * Copies a template and fills in missing ids, with a prefix for each kind of part. Ids that exist
 * are kept, and `notPersistedClientId` is dropped on the way.
 */
import type { FormRecipients, FormTemplate, Identified } from "../../app/common/forms/form";

/** Gives an id to every question, choice, row, column and list that has none yet. */
export function withIds(template: FormTemplate, newId: (prefix: string) => string): FormTemplate {
  const named = <T extends Identified>(prefix: string, list: T[]): T[] =>
    list.map(
      ({ notPersistedClientId: _ours, ...one }) => ({ ...one, id: one.id ?? newId(prefix) }) as T,
    );
  const recipients = Object.entries(template.recipients ?? {}).map(([state, lists]) => [
    state,
    named("r", lists ?? []),
  ]);
  // Without any recipient entries the result is `null`, not an empty object. Items without
  // choices, rows or columns don't gain the key.
  return {
    ...template,
    recipients: recipients.length > 0 ? (Object.fromEntries(recipients) as FormRecipients) : null,
    items: named("q", template.items).map((item) => ({
      ...item,
      ...(item.choices && { choices: named("c", item.choices) }),
      ...(item.rows && { rows: named("w", item.rows) }),
      ...(item.columns && { columns: named("k", item.columns) }),
    })),
  };
}
