/** Answers what was taken out. */
export function remove<T>(list: T[], isMeant: (one: T) => boolean): T[] {
  const removed = list.filter(isMeant);
  for (const one of removed) list.splice(list.indexOf(one), 1);
  return removed;
}

/** Such as those who have marked something. */
export function setIn(ids: Set<string>, id: string, isIn: boolean): void {
  if (isIn) ids.add(id);
  else ids.delete(id);
}
