import { parseHtml } from "./parse-html";

/** The words of a rich text, with a blank where a paragraph, list entry or line ends. */
export function getTextWithoutHtmlTags(html: string): string {
  // Most headings are plain, most messages are one plain paragraph, and a parser takes its time.
  if (!/[<&]/.test(html)) return html.trimStart().replaceAll("\u00a0", " ");
  const [, words] = /^<p>([^<&]*)<\/p>$/.exec(html) ?? [];
  if (words !== undefined) return `${words} `.replaceAll("\u00a0", " ");
  const spaced = html.replace(/<\/(h[1-6]|p|[ou]l|li)>|<br\s*\/?>/gi, "$& ");
  return parseHtml(spaced).textContent.replaceAll("\u00a0", " ");
}

/** The beginning of a text that is too long for where it shows. */
export function makeTextShorter(text: string, length = 170): string {
  const signs = [...text];
  return signs.length > length ? `${signs.slice(0, length).join("")} …` : text;
}
