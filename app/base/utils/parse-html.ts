/** With more tags open at once, a browser takes seconds to read what somebody wrote. Nobody means that. */
const MOST_OPEN = 200;
/** Of a text whose ends can't be told without reading it. So many tags are read at once in any order. */
const MOST_UNSURE = 1000;

const ENDLESS =
  "area|base|br|caption|col|colgroup|hr|img|input|li|link|meta|p|source|tbody|td|tfoot|th|thead|tr|track|wbr";
const NEEDS_NO_END = new RegExp(`^(?:${ENDLESS})$`, "i");
const NEEDING_ENDS = new RegExp(`<(?!(?:${ENDLESS})[ \\t\\n\\f\\r/>])[a-z]`, "gi");
/** What stands in them is no tag, or one with other rules. */
const HAS_OWN_RULES =
  /^(?:iframe|math|noembed|noframes|plaintext|script|select|style|svg|textarea|title|xmp)$/i;
/** An end or a beginning, as browsers write them. What else a browser may take for a tag has neither name. */
const TAG =
  /<(?:\/([a-z][a-z\d]*)>|([a-z][a-z\d]*)(?:[ \t\n\f\r]+[^\s"'<>/=]+(?:="[^"]*")?)*[ \t\n\f\r]*\/?>|(?=[a-z/!?]))/gi;

/** Reads a text without loading or running anything in it. */
export function parseHtml(html: string): HTMLElement {
  return new DOMParser().parseFromString(shallow(html), "text/html").body;
}

/** The text as it is or, where too many tags stand in each other, its bare words. */
export function shallow(html: string): string {
  if (!isTooDeep(html)) return html;
  return html.replace(/(?:<[^<>]*>)+/g, " ").replaceAll("<", "&lt;");
}

/** Found without a parser, in proportion to the length of the text. */
function isTooDeep(html: string): boolean {
  const count = html.match(NEEDING_ENDS)?.length ?? 0;
  if (count <= MOST_OPEN) return false;
  const open: string[] = [];
  for (const { 0: tag, 1: end, 2: start, index } of html.matchAll(TAG)) {
    if (end) {
      if (end === open.at(-1)) open.pop();
      continue;
    }
    const isEmpty = html.startsWith(`</${start}>`, index + tag.length);
    if (!start || (HAS_OWN_RULES.test(start) && !isEmpty)) return count > MOST_UNSURE;
    if (!NEEDS_NO_END.test(start)) open.push(start);
    if (open.length > MOST_OPEN) return true;
  }
  return false;
}
