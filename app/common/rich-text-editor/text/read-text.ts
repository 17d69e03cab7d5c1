import { DOMParser as NodeReader, Fragment, type Node, type Schema } from "@tiptap/pm/model";
import { escapeHtml } from "@/base/language/markup";
import { isTooDeep } from "@/base/utils/is-too-deep";
import { parseHtml } from "@/base/utils/parse-html";
import { textNodesOf } from "@/ui/links/vl-linkify.service";

/**
 * What each block was read from. Blocks never change but are replaced, so that one that nobody has touched
 * is written back letter for letter.
 */
const sources = new WeakMap<Node, string>();

export const sourceOf = (block: Node): string | undefined => sources.get(block);

const TITLE = /^\s*<h1\b[^>]*>.*?<\/h1>/s;
export const withoutTitle = (html: string): string => html.replace(TITLE, "");
const BLOCKS =
  "address,article,aside,blockquote,center,details,dl,div,figure,footer,form,h1,h2,h3,h4,h5,h6,header,hr,main,nav,ol,p,pre,section,table,ul";

/** Reads a stored text. Nothing in it loads or runs meanwhile. */
export function readText(html: string, schema: Schema): Node {
  const { title } = schema.nodes;
  const heading = title ? (TITLE.exec(html)?.[0] ?? "") : "";
  const blocks = blocksOf(html.slice(heading.length), schema);
  if (isClosed(blocks.at(-1))) blocks.push(schema.nodes.paragraph!.create());
  if (title) {
    const words = heading && parse(heading).firstElementChild!.textContent;
    blocks.unshift(title.create(null, words ? schema.text(words) : null));
  }
  return schema.topNodeType.createAndFill(null, Fragment.from(blocks))!;
}

/** Nobody could write on beside a picture, film or table. */
export const isClosed = (block?: Node | null): boolean =>
  Boolean(block && (block.isAtom || block.type.spec.isolating));

/** Reads what is to be put into a text: it brings no title along. */
export function readBlocks(html: string, schema: Schema): Fragment {
  const blocks = blocksOf(html, schema);
  return Fragment.from(blocks.length > 0 ? blocks : schema.nodes.paragraph!.create());
}

/** The blanks that it begins with belong to it. */
const parse = (html: string) => parseHtml(`<body>${html}`);

function blocksOf(html: string, schema: Schema): Node[] {
  // Of such a text only the words can be shown, and these are not to take its place.
  if (isTooDeep(html)) return [schema.nodes.frozen!.create({ html })];
  const body = parse(html);
  const reader = NodeReader.fromSchema(schema);
  const nodes: Node[] = [];
  // Blanks between blocks go with the block behind them.
  let gap = "";
  for (const run of runsOf(body)) {
    const holder = body.ownerDocument.createElement("div");
    holder.append(...run);
    const markup = holder.innerHTML;
    if (
      !holder.textContent!.trim() &&
      !/\u00a0/.test(holder.textContent!) &&
      !holder.firstElementChild
    ) {
      gap += markup;
      continue;
    }
    breakLines(holder);
    const { content } = reader.parse(holder, { topNode: schema.nodes.box!.create() });
    if (content.childCount === 1) sources.set(content.firstChild!, gap + markup);
    content.forEach((node) => nodes.push(node));
    gap = "";
  }
  return nodes;
}

/** Readers see a new line wherever one begins among the words. */
function breakLines(holder: HTMLElement): void {
  for (const text of textNodesOf(holder)) {
    const { data, nextSibling, parentElement } = text;
    if (!data.includes("\n") || !data.trim() || parentElement!.closest("a, pre")) continue;
    const end = nextSibling ? data.length : data.trimEnd().length;
    const lines = escapeHtml(data.slice(0, end)).replace(/\r?\n/g, "<br>");
    text.replaceWith(document.createRange().createContextualFragment(lines), data.slice(end));
  }
}

/** Loose text belongs together; every block stands alone. */
export function runsOf(body: HTMLElement): ChildNode[][] {
  const runs: ChildNode[][] = [];
  let isLoose = false;
  for (const child of body.childNodes) {
    const isBlock = child instanceof Element && child.matches(BLOCKS);
    if (isBlock || !isLoose) runs.push([child]);
    else runs.at(-1)!.push(child);
    isLoose = !isBlock;
  }
  return runs;
}
