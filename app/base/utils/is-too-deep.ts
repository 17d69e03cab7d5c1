import { named, tagsOf } from "./tags-of";

/** With more tags open at once, a browser takes seconds to read what somebody wrote. Nobody means that. */
const MOST_OPEN = 200;
/** Browsers make every open format anew in each paragraph: few letters become millions of elements. */
const MOST_FORMATS = 20;

/** They end in any order. */
const FORMAT = named("a|b|big|code|em|font|i|nobr|s|small|strike|strong|tt|u");
/** Few have ends of their own: the next one ends them, or what they stand in. */
const PARTS = "caption|colgroup|li|p|t[dhr]|tbody|tfoot|thead";
const PART = named(PARTS);
const HOLDS_PARTS = named(
  `${PARTS}|address|article|aside|blockquote|center|div|dl|figure|footer|header|main|menu|nav|ol|pre|section|table|ul`,
);
/** In them, tags follow other rules. */
const DRAWING = named("math|svg");

/** Found without a parser, in proportion to the length of the text. */
export function isTooDeep(html: string): boolean {
  if ((html.match(/<[a-z]/gi)?.length ?? 0) <= MOST_OPEN) return false;
  const open: string[] = [];
  for (const { name, isEnd } of tagsOf(html)) {
    if (DRAWING.test(name)) return true;
    if (isEnd || PART.test(name)) end(name, open);
    if (isEnd) continue;
    open.push(name);
    if (open.length > MOST_OPEN) return true;
    if (isFormat(name) && open.filter(isFormat).length > MOST_FORMATS) return true;
  }
  return false;
}

const isFormat = (name: string) => FORMAT.test(name);

/** Ends the last open tag of this name, unless it is shut in by another one. */
function end(name: string, open: string[]): void {
  const endsParts = HOLDS_PARTS.test(name);
  const isPassed = (other: string) => isFormat(other) || (endsParts && PART.test(other));
  const place = open.findLastIndex((other) => other === name || !isPassed(other));
  if (open[place] !== name) return;
  // Formats go on behind it.
  open.push(...open.splice(place).slice(1).filter(isFormat));
}
