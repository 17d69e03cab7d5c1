export const named = (names: string): RegExp => new RegExp(`^(?:${names})$`);
/** They hold nothing, so that they are never open. */
const EMPTY = named("area|base|br|embed|hr|img|input|link|meta|param|source|track|wbr");
/** What stands in them is text, whatever it looks like. */
const RAW = named("iframe|noembed|noframes|plaintext|script|style|textarea|title|xmp");

const BLANK = " \\t\\n\\f\\r";
const VALUE = `"[^"]*"?|'[^']*'?|[^${BLANK}>"'][^${BLANK}>]*`;
const ATTRIBUTE = `[^${BLANK}/>][^${BLANK}/>=]*(?:[${BLANK}]*=[${BLANK}]*(?:${VALUE})?)?`;
const TAG = `<(/?)([a-z][^${BLANK}/>]*)(?:[${BLANK}/]+|${ATTRIBUTE})*`;
const COMMENT = "<!--(?:-?>|[^]*?(?:--!?>|$))|<(?:[!?]|/[^a-z>])[^>]*";

/** Drawings of up to 200 shapes, without anything else in them. */
const SHAPE =
  "circle|clipPath|defs|ellipse|g|line|linearGradient|mask|path|polygon|polyline|radialGradient|rect|stop|style|text|tspan|use";
const REST = `(?:[^<>"']|"[^<>"]*"|'[^<>']*')*>[^<]*`;
const DRAWING = `<svg\\b${REST}(?:(?:</?(?:${SHAPE})\\b|<title>[^<]*</title)${REST}){0,200}</svg>`;

interface Tag {
  name: string;
  isEnd: boolean;
}

/**
 * The tags of a text that open or end something, as browsers find them, but in proportion to its length. Simple
 * drawings are passed over.
 */
export function* tagsOf(html: string): Generator<Tag> {
  const tokens = new RegExp(`${COMMENT}|${DRAWING}|${TAG}`, "gi");
  for (let token = tokens.exec(html); token; token = tokens.exec(html)) {
    const name = token[2]?.toLowerCase();
    if (!name || EMPTY.test(name)) continue;
    const isEnd = Boolean(token[1]);
    if (isEnd || !RAW.test(name)) yield { name, isEnd };
    else tokens.lastIndex = endOfRaw(name, html, tokens.lastIndex);
  }
}

function endOfRaw(name: string, html: string, start: number): number {
  const end = new RegExp(`</${name}[${BLANK}/>]`, "gi");
  end.lastIndex = start;
  return end.exec(html)?.index ?? html.length;
}
