/** With more tags open at once, a browser takes seconds to read what somebody wrote. Nobody means that. */
const MOST_OPEN = 200;
/** Browsers make every open format anew in each paragraph: few letters become millions of elements. */
const MOST_FORMATS = 20;

const named = (names: string) => new RegExp(`^(?:${names})$`);
const EMPTY = named("area|base|br|col|embed|hr|img|input|link|meta|param|source|track|wbr");
/** What stands in them is no tag. */
const RAW = named("iframe|noembed|noframes|plaintext|script|style|textarea|title|xmp");
/** They end in any order. */
const FORMAT = named("a|b|big|code|em|font|i|nobr|s|small|strike|strong|tt|u");
/** Few have ends of their own: the next one ends them, or what they stand in. */
const PARTS = "caption|colgroup|li|p|t[dhr]|tbody|tfoot|thead";
const PART = named(PARTS);
const HOLDS_PARTS = named(
  `${PARTS}|address|article|aside|blockquote|center|div|dl|figure|footer|header|main|menu|nav|ol|pre|section|table|ul`,
);

const BLANK = " \\t\\n\\f\\r";
const VALUE = `"[^"]*"?|'[^']*'?|[^${BLANK}>"'][^${BLANK}>]*`;
const ATTRIBUTE = `[^${BLANK}/>][^${BLANK}/>=]*(?:[${BLANK}]*=[${BLANK}]*(?:${VALUE})?)?`;
const TAG = `<(/?)([a-z][^${BLANK}/>]*)(?:[${BLANK}/]+|${ATTRIBUTE})*`;
const COMMENT = "<!--(?:-?>|[^]*?(?:--!?>|$))|<(?:[!?]|/[^a-z>])[^>]*";
/** In drawings hold other rules. Those that consist of shapes alone are no matter. */
const SHAPE =
  "circle|clipPath|defs|ellipse|g|line|linearGradient|mask|path|polygon|polyline|radialGradient|rect|stop|style|text|tspan|use";
const REST = `(?:[^<>"']|"[^<>"]*"|'[^<>']*')*>[^<]*`;
const DRAWING = `<svg\\b${REST}(?:(?:</?(?:${SHAPE})\\b|<title>[^<]*</title)${REST}){0,${MOST_OPEN}}</svg>`;
const TOKEN = new RegExp(`${COMMENT}|${DRAWING}|${TAG}`, "gi");

/** Found without a parser, in proportion to the length of the text. */
export function isTooDeep(html: string): boolean {
  if ((html.match(/<[a-z]/gi)?.length ?? 0) <= MOST_OPEN) return false;
  const open: string[] = [];
  const tokens = new RegExp(TOKEN);
  for (let token = tokens.exec(html); token; token = tokens.exec(html)) {
    const name = token[2]?.toLowerCase();
    if (!name || EMPTY.test(name)) continue;
    if (name === "svg" || name === "math") return true;
    const isEnd = Boolean(token[1]);
    if (isEnd || PART.test(name)) end(name, open);
    if (isEnd) continue;
    if (RAW.test(name)) tokens.lastIndex = endOfRaw(name, html, tokens.lastIndex);
    else if (open.push(name) > MOST_OPEN) return true;
    if (isFormat(name) && open.filter(isFormat).length > MOST_FORMATS) return true;
  }
  return false;
}

const isFormat = (name: string) => FORMAT.test(name);

function end(name: string, open: string[]): void {
  const endsParts = HOLDS_PARTS.test(name);
  const isPassed = (other: string) => isFormat(other) || (endsParts && PART.test(other));
  const place = open.findLastIndex((other) => other === name || !isPassed(other));
  if (open[place] !== name) return;
  // Formats go on behind it.
  open.push(...open.splice(place).slice(1).filter(isFormat));
}

function endOfRaw(name: string, html: string, start: number): number {
  const end = new RegExp(`</${name}[${BLANK}/>]`, "gi");
  end.lastIndex = start;
  return end.exec(html)?.index ?? html.length;
}
