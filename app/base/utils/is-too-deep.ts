import { named, tagsOf } from "./tags-of";

/** With more tags open at once, a browser takes seconds to read what somebody wrote. Nobody means that. */
const MOST_OPEN = 200;
/** Browsers make every open format anew in each paragraph: few letters become millions of elements. */
const MOST_ANEW = 10_000;

/** They end in any order. */
const FORMAT = named("a|b|big|code|em|font|i|nobr|s|small|strike|strong|tt|u");
const PARTS_OF_TABLES = "caption|col|colgroup|t[dhr]|tbody|tfoot|thead";
const PART_OF_TABLE = named(PARTS_OF_TABLES);
/** Few have ends of their own: the next one ends them, or what they stand in. */
const PARTS = `li|p|${PARTS_OF_TABLES}`;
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
  // From there on, they are formats whose surroundings have ended. They begin anew in whatever comes next.
  let endedFrom = 0;
  let anew = 0;
  for (const { name, isEnd } of tagsOf(html)) {
    if (DRAWING.test(name)) return true;
    if (isEnd || PART.test(name)) endedFrom = Math.min(endedFrom, end(name, open));
    anew += open.length - endedFrom;
    if (!isEnd) {
      open.splice(endedFrom, 0, name);
      endedFrom = open.length;
    }
    if (open.length > MOST_OPEN || anew > MOST_ANEW) return true;
  }
  return false;
}

const isFormat = (name: string) => FORMAT.test(name);

/**
 * Ends the last open tag of this name, unless it is shut in by another one, and answers where. The formats in it
 * stay, and so do those that stand between the parts of a table.
 */
function end(name: string, open: string[]): number {
  const endsParts = HOLDS_PARTS.test(name);
  const isPassed = (other: string) => isFormat(other) || (endsParts && PART.test(other));
  const place = open.findLastIndex((other) => other === name || !isPassed(other));
  if (open[place] === name) {
    open.push(...open.splice(place).slice(1).filter(isFormat));
    return place;
  }
  if (!PART_OF_TABLE.test(name)) return open.length;
  return open.findLastIndex((other) => !isFormat(other)) + 1;
}
