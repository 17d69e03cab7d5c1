/** The ids that are not among the others. */
export const without = (ids: string[], others: string[]) =>
  ids.filter((id) => !others.includes(id));
