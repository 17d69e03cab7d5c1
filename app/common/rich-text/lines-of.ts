import { parseHtml } from "@/base/utils/parse-html";

/** The lines of a rich text, to be edited where there are no formats. */
export function linesOf(html: string): string {
  const lines = html.replace(/<\/(p|h[1-6])>/gi, "$&\n\n").replace(/<br\s*\/?>|<\/li>/gi, "$&\n");
  const words = parseHtml(lines).textContent.replaceAll("\u00a0", " ").trimStart();
  const written = words.trimEnd();
  // Whoever goes on behind the last word has typed the blank already.
  const [blanks] = words.slice(written.length).split("\n", 1);
  return written + blanks;
}
