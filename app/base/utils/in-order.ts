/** Compares texts sign by sign, such as dates as they are stored. Equal ones keep their places in every browser. */
export function inOrder(one: string, other: string): number {
  return one < other ? -1 : Number(one > other);
}
