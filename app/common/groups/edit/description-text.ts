/** The lines of a group's description, which is rich text, as they are edited. */
export function linesOf(description: string): string {
  const lines = description
    .replace(/<\/(p|h[1-6])>/gi, "$&\n\n")
    .replace(/<br\s*\/?>|<\/li>/gi, "$&\n");
  const { body } = new DOMParser().parseFromString(lines, "text/html");
  return (body.textContent ?? "").replaceAll("\u00a0", " ").trim();
}
