import type { Content } from "pdfmake/interfaces";
import { isRecord } from "@/base/storage/noted";

/**
 * For each line, the package measures the rest of its last word, and goes through the rest of the text. What is
 * longer comes in pieces, so that time grows with the length and not with its square. Nobody sees that a
 * paragraph ends every few pages.
 */
const LONGEST_WORD = 100;
const LONGEST_TEXT = 10_000;

const PARTS = new RegExp(`[^]{1,${LONGEST_TEXT}}(?:\\s|$)|[^]{1,${LONGEST_TEXT}}`, "gu");
const ENDLESS = new RegExp(`\\S{${LONGEST_WORD}}(?=\\S)`, "gu");
const CUT = "\0";

/** The font of all other text has neither emoji nor arrows, ticks and the like. */
export const EMOJI_FONT = "Noto Emoji";
export const SIGN_FONT = "DejaVu Sans";

/** With what belongs to it: the colour of a skin, or the letters of a flag. */
const PICTURE =
  "(?![©®™‼])(?=\\p{Emoji})\\p{Extended_Pictographic}[\\ufe0f\\p{Emoji_Modifier}\\u{e0020}-\\u{e007f}]{0,9}";
const FLAG = "\\p{Regional_Indicator}{2}";
const KEY = "[\\d#*]\\ufe0f?\\u20e3";
const EMOJI = `(?:${PICTURE}(?:\\u200d${PICTURE}){0,9}|${FLAG}|${KEY}){1,20}`;
const SIGN = "[\\u2150-\\u215f\\u2190-\\u23ff\\u2460-\\u27ff\\u2900-\\u2bff]";
const OF_OTHER_FONTS = new RegExp(`(${EMOJI}|${SIGN})`, "u");
const HAS_EMOJI = new RegExp(EMOJI, "u");

/** What people have written may be of any length, and the font has no narrow blanks, such as French sets. */
export function toPrintable<T>(content: T): T;
export function toPrintable(content: unknown): unknown {
  if (typeof content === "string") {
    const text = inPieces(content);
    return typeof text === "string" ? text : { text };
  }
  if (Array.isArray(content)) return content.map(toPrintable);
  // A layout holds functions, and a picture is one long text.
  if (!isRecord(content)) return content;
  const { text, ...node } = content;
  for (const [name, part] of Object.entries(node)) {
    if (typeof part === "object") node[name] = toPrintable(part);
  }
  if (text === undefined) return node;
  if (typeof text !== "string") return { ...node, text: toPrintable(text) };
  if (text.length <= LONGEST_TEXT) return { ...node, text: inPieces(text) };
  return { ...node, stack: text.match(PARTS)!.map((part) => ({ text: inPieces(part) })) };
}

function inPieces(text: string): string | Content[] {
  const pieces = text
    .replaceAll("\u202f", "\u00a0")
    .split(OF_OTHER_FONTS)
    .flatMap((part, index): Content[] => {
      // What the expression has caught stands between the other parts.
      if (index % 2 === 1)
        return [{ text: part, font: HAS_EMOJI.test(part) ? EMOJI_FONT : SIGN_FONT }];
      return part.replace(ENDLESS, `$&${CUT}`).split(CUT);
    });
  return pieces.length > 1 ? pieces : (pieces[0] as string);
}
