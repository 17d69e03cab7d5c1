/*
 * Compares a template before and after a change and returns at most one entry for its history,
 * with new texts as they are now and restrictions with both their states.
 */
import type { FormTemplate, FormTemplateAudit } from "../../app/common/forms/form";

const changed = (one: unknown, other: unknown) => JSON.stringify(one) !== JSON.stringify(other);

/** What the list of changes says of this one: nothing where only questions have changed. */
export function auditOf(
  before: Partial<FormTemplate>,
  after: FormTemplate,
  userId: string,
): FormTemplateAudit[] {
  const entry: Record<string, unknown> = {};
  for (const field of ["title", "description"] as const) {
    if (changed(before[field], after[field])) entry[field] = after[field];
  }
  for (const field of ["selectRestriction", "startRestriction", "recipients"] as const) {
    // null and undefined count as the same, so a restriction that was missing and is now null
    // makes no entry.
    const [previous, current] = [before[field] ?? undefined, after[field] ?? undefined];
    if (changed(previous, current)) entry[field] = { previous, current };
  }
  if (Object.keys(entry).length === 0) return [];
  return [{ ...entry, userId, createdAt: new Date().toISOString() }];
}
