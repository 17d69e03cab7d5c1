/** Whether a version such as "3.27.35" is older than the one that is asked for. */
export function isVersionOutdated(
  current?: string,
  minimum?: string,
  ignoreRevision = false,
): boolean {
  if (!current || !minimum) return false;
  const asked = minimum.split(".").map((part) => parseInt(part));
  const present = current.split(".").map((part) => parseInt(part));
  for (const place of ignoreRevision ? [0, 1] : [0, 1, 2]) {
    if (present[place] !== asked[place]) return Number(present[place]) < Number(asked[place]);
  }
  return false;
}
