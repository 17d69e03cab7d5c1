/** Whether two values of plain data hold the same. A missing field equals one without value. */
export function isEqual(a: unknown, b: unknown): boolean {
  if (Object.is(a, b)) return true;
  if (typeof a !== "object" || typeof b !== "object" || a === null || b === null) return false;
  if (Array.isArray(a) !== Array.isArray(b)) return false;
  if (a instanceof Date || b instanceof Date) return String(a) === String(b);
  return (
    Object.keys(a).every((key) => isEqual(a[key as never], b[key as never])) &&
    Object.keys(b).every((key) => key in a || b[key as never] === undefined)
  );
}
