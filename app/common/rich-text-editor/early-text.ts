import { escapeHtml } from "@/base/language/markup";
import { hasText } from "@/common/rich-text/has-text";
import { plainTextToHtml } from "./paste/plain-text";

/** What somebody has typed before there was an editor, and the text that it goes on with. */
export interface EarlyWords {
  before: string;
  words: string;
}

/** The text as the editor will have it. Whoever begins with a title goes on with it. */
export function withEarlyWords({ before, words }: EarlyWords, hasTitle?: boolean): string {
  if (!words) return before;
  if (!hasTitle) return goOn(before, words);
  const { title, body } = partsOf(before);
  const [more, below] = inTitleAndBelow(words);
  return `<h1>${title}${escapeHtml(more)}</h1>${below && goOn("", below)}${body}`;
}

/** Enter leads out of a title. */
export function inTitleAndBelow(words: string): [string, string] {
  const [first = "", ...lines] = words.split("\n");
  return [first, lines.join("\n").trim()];
}

/** The title is still markup. */
export function partsOf(html: string): { title: string; body: string } {
  const [, title = "", body = ""] = /^(?:<h1>(.*?)<\/h1>)?(.*)$/s.exec(html)!;
  return { title, body };
}

function goOn(html: string, words: string): string {
  const lines = plainTextToHtml(words).replace(/^<p>|<\/p>$/g, "");
  if (!hasText(html)) return `<p>${lines}</p>`;
  return html.endsWith("</p>") ? `${html.slice(0, -4)}${lines}</p>` : `${html}<p>${lines}</p>`;
}
