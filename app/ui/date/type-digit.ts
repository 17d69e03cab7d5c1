/**
 * Types a digit into a number that goes up to `most`. `before` is the digit before it, where the
 * number still waits for a second one.
 */
export function typeDigit(
  digit: number,
  most: number,
  before?: number,
): { value: number; isComplete: boolean } {
  const both = before === undefined ? Infinity : before * 10 + digit;
  if (both <= most) return { value: both, isComplete: true };
  return { value: digit, isComplete: digit * 10 > most };
}
