import DOMPurify from "dompurify";
import { isOwnBackEnd } from "@/base/requests/base-url";
import { isEmojiOnly } from "@/common/emoji/is-emoji-only";
import { SHOWN_ADDRESS } from "@/common/rich-text/embedded-images";
import { purify } from "@/ui/links/clean-html";
import { textNodesOf } from "@/ui/links/vl-linkify.service";
import { runsOf } from "../text/read-text";

/** Signs of a word processor in copied text. */
const SIGNS = /class="?Mso|mso-|urn:schemas-microsoft-com:office/i;
/** What stands between them is the sign or number of a list item. */
const BULLETS =
  /<!(?:--)?\[if !supportLists\](?:--)?>((?:(?!<!(?:--)?\[)[\s\S])*)<!(?:--)?\[endif\](?:--)?>/g;
/** What others have remarked on a document, and the signs for it. */
const COMMENTS =
  "[style*='mso-element:comment-list'], [style*='mso-special-character:comment'], [href^='#_msocom']";
/** Where a browser began or ended to copy. */
const EDGE = '<br class="Apple-interchange-newline">';
/** A plain blank beside a format, which would hold two words in one line. */
const CONVERTED = /<span class="Apple-converted-space">(?:&nbsp;|\u00a0)<\/span>(?!&nbsp;|\s)/g;
const KEPT_ATTRIBUTES = ["href", "src", "alt", "colspan", "rowspan", "start"];

const BOXES =
  "address,article,aside,center,dd,details,div,dl,dt,figcaption,figure,footer,header,main,nav,section,summary";
const BLOCKS = `${BOXES},blockquote,h1,h2,h3,h4,h5,h6,hr,li,ol,p,pre,table,ul`;
const WORDS = "a,b,br,code,del,em,font,i,img,s,span,strike,strong,sub,sup,u";
const CELLS = "caption,tbody,td,tfoot,th,thead,tr";
/** Where a line ends by itself. */
const ENDS = `br,${BLOCKS},${CELLS}`;

/** Whether it comes from an editor like this one, where all of it has its meaning. */
export const isCopyOfEditor = (html: string): boolean => html.includes("data-pm-slice");

/**
 * Makes a copied text of another program read here as it did there, with our look: of its styles only
 * those stay that say something. Nothing of other hosts comes along: a picture becomes a link to it. The same text
 * without its marks tells which lines it had.
 */
export function cleanForeignText(html: string, plain = ""): string {
  if (isCopyOfEditor(html)) {
    // Pictures that are being sent have addresses that would be taken away.
    const kept = purify(html.replaceAll(' src="blob:', ' src="#blob:')).innerHTML;
    return kept.replaceAll(' src="#blob:', ' src="blob:');
  }
  const isOfWordProcessor = SIGNS.test(html);
  const marked = html
    .replace(BULLETS, "<i data-bullet>$1</i>")
    .replace(/<(\/?)o:p>/g, "<$1span>")
    .replaceAll(EDGE, "")
    .replace(CONVERTED, " ");
  const body = DOMPurify.sanitize(marked, {
    RETURN_DOM: true,
    ALLOWED_TAGS: `${BLOCKS},${WORDS},${CELLS}`.split(","),
    ALLOWED_ATTR: [...KEPT_ATTRIBUTES, "role", "style"],
    ADD_FORBID_CONTENTS: ["button", "select", "textarea"],
  });
  if (!body) return "";
  for (const element of body.querySelectorAll<HTMLElement>("[style]")) {
    if (element.style.display === "none") element.remove();
  }
  // Some programs draw the boxes of a to-do list.
  for (const box of body.querySelectorAll("li[aria-checked] > img")) box.remove();
  for (const image of body.querySelectorAll("img")) keepOrLink(image);
  for (const line of body.querySelectorAll("p[role=heading]")) {
    const level = Number(line.getAttribute("aria-level")) || 2;
    const heading = body.ownerDocument!.createElement(`h${Math.min(level, 6)}`);
    heading.append(...line.childNodes);
    line.replaceWith(heading);
  }
  for (const comment of body.querySelectorAll(COMMENTS)) comment.remove();
  // Whatever they lead to, as a note, has stayed in its document.
  for (const link of body.querySelectorAll("a[href^='#']:not([href^='#/'])")) {
    link.replaceWith(...link.childNodes);
  }
  // A blank that stands for the end of a paragraph.
  for (const end of body.querySelectorAll("span[data-ccp-props]")) {
    if (!end.textContent.trim()) end.remove();
  }
  // Lines of a word processor's source are none of its text.
  keepLines(body as HTMLElement, isOfWordProcessor ? "" : plain.replaceAll("\r", ""));
  makeLists(body as HTMLElement);
  joinLists(body as HTMLElement);
  for (const element of body.querySelectorAll<HTMLElement>("*")) {
    makeMarks(element, isOfWordProcessor);
  }
  for (const box of [...body.querySelectorAll(BOXES)].reverse()) openBox(box);
  for (const line of [...body.querySelectorAll("br")].reverse()) makeEmptyLine(line);
  // Where something was taken away between two gaps, they are one.
  body.normalize();
  for (const text of textNodesOf(body)) if (isGap(text)) text.remove();
  // Code keeps its own.
  if (!body.querySelector("pre")) keepEdges(body, plain);
  for (const table of body.querySelectorAll("table")) {
    const [cell, ...others] = table.querySelectorAll("td, th");
    const hasOne = cell && others.every((other) => cell.contains(other));
    // One copied cell means its words, and one around a whole text is only for its layout.
    if (hasOne && cell.textContent.trim() === body.textContent!.trim()) {
      table.replaceWith(...cell.childNodes);
      continue;
    }
    const figure = body.ownerDocument.createElement("figure");
    figure.className = "table";
    table.replaceWith(figure);
    figure.append(table);
  }
  wrapLooseWords(body as HTMLElement);
  const clean = body.innerHTML;
  // The first level is that of the title.
  if (!clean.includes("<h1")) return clean;
  return clean.replace(
    /(<\/?h)([1-5])\b/g,
    (_, tag: string, level: string) => `${tag}${+level + 1}`,
  );
}

/** Pictures of the company are known by their addresses, others come along only as data. */
function keepOrLink(image: HTMLImageElement): void {
  // Other programs draw their own.
  if (isEmojiOnly(image.alt)) return image.replaceWith(image.alt);
  const address = image.getAttribute(SHOWN_ADDRESS) ?? image.getAttribute("src") ?? "";
  if (isOwnBackEnd(address) || /^data:image\/(?!svg)/.test(address)) {
    image.setAttribute("src", address);
    return;
  }
  const name = image.alt.trim();
  const isEmoji = /^:\S+:$/.test(name);
  const isLink = name && !isEmoji && /^https?:/.test(address) && !image.closest("a");
  const link = image.ownerDocument.createElement("a");
  link.href = address;
  link.textContent = name;
  image.replaceWith(isLink ? link : name);
}

/** Chats and pages show lines that only a style makes: without it, their words would run together. */
function keepLines(body: HTMLElement, plain: string): void {
  for (const row of body.querySelectorAll<HTMLElement>("[style*=display]")) {
    if (!/^(flex|grid)/.test(row.style.display)) continue;
    for (const cell of row.children) cell.after(" ");
  }
  for (const part of body.querySelectorAll<HTMLElement>("span[style*=display]")) {
    if (!/^(block|flex|grid|table)/.test(part.style.display)) continue;
    if (isWord(part, "previousSibling")) part.before(createBreak(body));
    if (isWord(part, "nextSibling")) part.after(createBreak(body));
  }
  for (const code of body.querySelectorAll("pre")) {
    for (const line of code.querySelectorAll("br")) line.replaceWith("\n");
    for (const line of code.querySelectorAll("div")) {
      if (line.nextSibling && /[^\n]$/.test(line.textContent)) line.after("\n");
    }
    code.replaceChildren(code.textContent.replace(/\n$/, ""));
  }
  for (const text of textNodesOf(body)) {
    const { data, parentElement } = text;
    if (parentElement!.closest("pre")) continue;
    const styled = parentElement!.closest<HTMLElement>("[style*=white-space]");
    const words = data.trim();
    const isStyled = /^(pre|break)/.test(styled?.style.whiteSpace ?? "");
    // Firefox copies no styles of a page.
    const isInPlain = words.includes("\n") && plain.includes(words);
    if (!(isStyled || isInPlain) || isGap(text)) continue;
    const lines = data.replace(/\t/g, "    ").split(/\r?\n/);
    const kept = lines.map((line) => line.replace(/ (?= )/g, "\u00a0"));
    text.replaceWith(...kept.flatMap((line, place) => (place ? [createBreak(body), line] : line)));
  }
}

/** Whoever reads the markup drops a blank at its edge, and the words beside it would run together. */
function keepEdges(body: Element, plain: string): void {
  // Lines without a blank are only those of the source.
  const texts = textNodesOf(body).filter(({ data }) => /[^\t\r\n]/.test(data));
  const [first, last] = [texts[0], texts.at(-1)];
  if (first && /^ \S/.test(plain)) first.data = `\u00a0${first.data.trimStart()}`;
  if (last && /\S $/.test(plain)) last.data = `${last.data.trimEnd()}\u00a0`;
}

const createBreak = (body: Element) => body.ownerDocument.createElement("br");

/** Whether words of the same line stand on that side. */
function isWord(part: Node, side: "previousSibling" | "nextSibling"): boolean {
  let next = part[side];
  while (next?.nodeType === Node.TEXT_NODE && !next.nodeValue!.trim()) next = next[side];
  return Boolean(next && !(next as Element).matches?.(ENDS));
}

/** Boxes are only for the layout of a page. What stands in one is a paragraph or has its own blocks. */
function openBox(box: Element): void {
  if (/^(<br>|&nbsp;)$/.test(box.innerHTML)) {
    box.replaceWith(box.ownerDocument.createElement("p"));
  } else if (box.querySelector(BLOCKS) || !box.textContent?.trim()) {
    box.replaceWith(...box.childNodes);
  } else {
    const paragraph = box.ownerDocument.createElement("p");
    paragraph.append(...box.childNodes);
    box.replaceWith(paragraph);
  }
}

/**
 * A break between two blocks is an empty line. In a paragraph of its own, another one would follow it. Behind the
 * last word of a block, it shows nothing.
 */
function makeEmptyLine(line: Element): void {
  if (isWord(line, "nextSibling")) return;
  const { previousElementSibling: before, nextElementSibling: next, parentElement } = line;
  const isLast = !next && parentElement!.matches(`${BLOCKS},td,th`);
  if (isWord(line, "previousSibling")) {
    if (isLast || next?.matches(BLOCKS)) line.remove();
  } else if (next && (before?.matches(BLOCKS) || next.matches(BLOCKS))) {
    line.replaceWith(line.ownerDocument.createElement("p"));
  } else if (isLast && !before) line.remove();
}

/** Blanks between blocks are those of the source. Behind loose words, each of them would become a line. */
function isGap({ data, previousSibling, nextSibling }: Text): boolean {
  const isEnd = (node: Node | null) => node instanceof Element && node.matches(ENDS);
  return /^[ \t\r\n]*$/.test(data) && (isEnd(previousSibling) || isEnd(nextSibling));
}

/** The editor would tear loose words apart between two formats, or drop the blank there. */
function wrapLooseWords(body: HTMLElement): void {
  const isBlock = (part: Node) =>
    part instanceof Element && (part.matches(BLOCKS) || part.querySelector(BLOCKS));
  for (const run of runsOf(body)) {
    if (run.some(isBlock) || !run.some((part) => part.textContent!.trim())) continue;
    const paragraph = body.ownerDocument.createElement("p");
    run[0]!.before(paragraph);
    // One by one: a long log has more lines than a single call takes.
    for (const part of run) paragraph.append(part);
  }
}

/** "mso-list:l0 level2 lfo1" tells the depth and names the list, and the bullet tells the kind. */
function makeLists(body: HTMLElement): void {
  const create = (tag: string) => body.ownerDocument.createElement(tag);
  for (const paragraph of body.querySelectorAll("p, h1, h2, h3, h4, h5, h6")) {
    const style = paragraph.getAttribute("style") ?? "";
    const [, level, name] = /mso-list:\s*\S+\s+level(\d+)\s+(\w+)/.exec(style) ?? [];
    if (!level) continue;
    const bullet = paragraph.querySelector("[data-bullet]");
    const sign = bullet?.textContent.trim() ?? "";
    if (paragraph.localName !== "p") {
      // A heading keeps its number.
      bullet?.replaceWith(`${sign} `);
      continue;
    }
    bullet?.remove();
    const list = create(/^\(?[\da-z]{1,4}[.)]|^\d+$/i.test(sign) ? "ol" : "ul");
    Object.assign(list.dataset, { indent: Number(level) - 1, name });
    // A list goes on behind the words between its steps.
    const [number = "1"] = /\d+(?=[.)]?$)/.exec(sign) ?? [];
    if (number !== "1") list.setAttribute("start", number);
    const item = list.appendChild(create("li"));
    item.append(...paragraph.childNodes);
    paragraph.replaceWith(list);
  }
}

/** Some programs write every item, or every level, as a list of its own, and say only how deep it stands. */
function joinLists(body: HTMLElement): void {
  for (const list of body.querySelectorAll<HTMLElement>("ul, ol")) {
    const depth = depthOf(list);
    if (!depth) continue;
    const parent = list.parentElement!;
    const isBox = parent.localName === "div" && parent.childElementCount === 1;
    if (isBox && parent.textContent.trim() === list.textContent.trim()) parent.replaceWith(list);
    const before = list.previousElementSibling;
    if (!before?.matches("ul, ol") || isWord(list, "previousSibling")) continue;
    let outer = before as HTMLElement;
    let inner: Element | null | undefined = outer;
    while (inner?.matches("ul, ol") && depthOf(inner as HTMLElement) <= depth) {
      outer = inner as HTMLElement;
      inner = outer.lastElementChild?.lastElementChild;
    }
    if (depthOf(outer) < depth) outer.lastElementChild?.append(list);
    else if (outer.localName === list.localName && outer.dataset.name === list.dataset.name) {
      outer.append(...list.children);
      list.remove();
    } else outer.after(list);
  }
}

/** From 1 on, where it is told. */
const depthOf = ({ dataset: { indent }, firstElementChild }: HTMLElement): number =>
  indent ? Number(indent) + 1 : Number((firstElementChild as HTMLElement)?.dataset.ariaLevel);

function makeMarks(element: HTMLElement, keepsColors: boolean): void {
  const { localName, style } = element;
  const { textAlign } = style;
  const marks = marksOf(style, /^h[1-6]$/.test(element.parentElement?.localName ?? ""));
  // Links look like ours.
  const colors = keepsColors && !element.closest("a") ? colorsOf(style) : "";
  // Some programs wrap all that is copied in such an element.
  const isPlain = localName === "b" && /^(normal|400)$/.test(style.fontWeight);
  for (const { name } of [...element.attributes]) {
    if (!KEPT_ATTRIBUTES.includes(name)) element.removeAttribute(name);
  }
  const isCell = /^t[dh]$/.test(localName);
  if (textAlign && !["left", "start"].includes(textAlign) && !isCell) {
    element.setAttribute("style", `text-align:${textAlign};`);
  }
  if (localName !== "span" && localName !== "font" && !isPlain) return;
  for (const tag of marks) {
    const mark = element.ownerDocument.createElement(tag);
    mark.append(...element.childNodes);
    element.append(mark);
  }
  if (colors) element.setAttribute("style", colors);
  else element.replaceWith(...element.childNodes);
}

function marksOf(style: CSSStyleDeclaration, isInHeading: boolean): string[] {
  const { fontWeight, fontStyle, textDecoration, verticalAlign } = style;
  return [
    /bold|[6-9]00/.test(fontWeight) && !isInHeading && "strong",
    fontStyle === "italic" && "em",
    textDecoration.includes("underline") && "u",
    textDecoration.includes("line-through") && "s",
    verticalAlign === "super" && "sup",
    verticalAlign === "sub" && "sub",
  ].filter((mark) => mark !== false);
}

/** Black on white is what every text is anyway, and unreadable at night. */
function colorsOf({ color, backgroundColor }: CSSStyleDeclaration): string {
  const isOwn = (value: string) =>
    value && !/^(black|white|windowtext|rgb\(0, 0, 0\))$/.test(value);
  return [
    isOwn(color) && `color:${color};`,
    isOwn(backgroundColor) && `background-color:${backgroundColor};`,
  ]
    .filter(Boolean)
    .join("");
}
