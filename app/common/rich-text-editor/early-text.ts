import { escapeHtml } from "@/base/language/markup";
import { hasText } from "@/common/rich-text/has-text";
import { linesOf } from "@/common/rich-text/lines-of";
import { plainTextToHtml } from "./paste/plain-text";

/** What somebody writes before there is an editor. */
export interface EarlyWords {
  /** The text that it goes on with, where that is more than plain lines. */
  before: string;
  words: string;
  /** So many of them stand before what is selected, and so many before its end. */
  start?: number;
  end?: number;
  /** They were there before: somebody has only chosen where to go on. */
  isUntouched?: boolean;
}

/** A text to go on with: plain lines are there to be changed. */
export function toGoOn(html: string, hasTitle?: boolean): EarlyWords {
  const { title, body } = hasTitle ? partsOf(html) : { title: "", body: html };
  const isPlain = /^(?:[^<]|<\/?p>|<br>)*$/.test(body) && !body.includes("{###");
  if (!isPlain) return { before: html, words: "" };
  // The editor has no blank in an empty line.
  const words = linesOf(body).replace(/\n\n (?=\n\n)/g, "\n\n");
  // The first line is the title, also where nobody has written one.
  const start = hasTitle && words ? `${linesOf(title)}\n\n` : linesOf(title);
  return { before: "", words: start + words };
}

/** The text as the editor will have it. */
export function withEarlyWords({ before, words }: EarlyWords, hasTitle?: boolean): string {
  if (!words) return before;
  if (before || !hasTitle) return goOn(before, words);
  const [title, below] = inTitleAndBelow(words);
  return `<h1>${escapeHtml(title)}</h1>${below && goOn("", below)}`;
}

/** Enter leads out of a title. */
export function inTitleAndBelow(words: string): [string, string] {
  const [first = "", ...lines] = words.split("\n");
  return [first, lines.join("\n").replace(/^\n+/, "")];
}

/** The title is still markup. */
export function partsOf(html: string): { title: string; body: string } {
  const [, title = "", body = ""] = /^(?:<h1>(.*?)<\/h1>)?(.*)$/s.exec(html)!;
  return { title, body };
}

function goOn(html: string, words: string): string {
  const lines = plainTextToHtml(words)
    .replace(/^<p>|<\/p>$/g, "")
    // A line that has just begun.
    .replace(/<br>$/, "<br>&nbsp;");
  if (!hasText(html)) return `<p>${lines}</p>`;
  if (!html.endsWith("</p>")) return `${html}<p>${lines}</p>`;
  return `${html.slice(0, -4)}${lines.replace(/^&nbsp;/, " ")}</p>`;
}
