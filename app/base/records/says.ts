/** Fields by which the app knows what has no id yet. */
export const MARK = /^(temp|notPersisted)/;

/**
 * Whether a record of the back end says what somebody has sent. The back end adds fields, leaves out empty
 * ones and writes times in its own way. Marks it need not keep.
 */
export function says(record: unknown, sent: unknown): boolean {
  if (sent == null || sent === record) return true;
  if (typeof sent === "object") {
    const present = (record ?? {}) as Record<string, unknown>;
    if (Array.isArray(sent) && sent.length !== (present.length ?? 0)) return false;
    return Object.entries(sent).every(
      ([field, value]) => MARK.test(field) || says(present[field], value),
    );
  }
  if (record == null) return !sent;
  return isTime(sent) && isTime(record) && Date.parse(sent) === Date.parse(record);
}

const isTime = (value: unknown): value is string => /^\d{4}-\d\d-\d\dT\d\d:/.test(String(value));
