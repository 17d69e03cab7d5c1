/** The lines of a rich text, to be edited where there are no formats. */
export function linesOf(html: string): string {
  const lines = html.replace(/<\/(p|h[1-6])>/gi, "$&\n\n").replace(/<br\s*\/?>|<\/li>/gi, "$&\n");
  const { body } = new DOMParser().parseFromString(lines, "text/html");
  return (body.textContent ?? "").replaceAll("\u00a0", " ").trim();
}
