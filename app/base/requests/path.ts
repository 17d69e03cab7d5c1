/**
 * An address below a root: path`${ROOT}${userId}/profile`. The first value is the root; all others are
 * ids, which may come from a link that somebody has made up. Each stays one step of the path.
 */
export function path(
  parts: TemplateStringsArray,
  root: string,
  ...ids: (string | number | undefined)[]
): string {
  return ids.reduce<string>(
    (address, id, index) => address + step(String(id)) + parts[index + 2],
    parts[0] + root + parts[1],
  );
}

function step(id: string): string {
  // Browsers take these two for a way up, encoded or not.
  if (id === "." || id === "..") throw new Error(`"${id}" is no id`);
  return encodeURIComponent(id);
}
