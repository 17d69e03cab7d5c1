import DOMPurify from "dompurify";
import { isOwnBackEnd } from "@/base/requests/base-url";
import { isEmojiOnly } from "@/common/emoji/is-emoji-only";
import { SHOWN_ADDRESS } from "@/common/rich-text/embedded-images";
import { purify } from "@/ui/links/clean-html";

/** Signs of a word processor in copied text. */
const SIGNS = /class="?Mso|mso-|urn:schemas-microsoft-com:office/i;
/** What stands between them is the sign or number of a list item. */
const BULLETS =
  /<!(?:--)?\[if !supportLists\](?:--)?>((?:(?!<!(?:--)?\[)[\s\S])*)<!(?:--)?\[endif\](?:--)?>/g;
/** Where a browser began or ended to copy. */
const EDGE = '<br class="Apple-interchange-newline">';
const KEPT_ATTRIBUTES = ["href", "src", "alt", "colspan", "rowspan", "start"];

const BOXES =
  "address,article,aside,center,dd,details,div,dl,dt,figcaption,figure,footer,header,main,nav,section,summary";
const BLOCKS = `${BOXES},blockquote,h1,h2,h3,h4,h5,h6,hr,li,ol,p,pre,table,ul`;
const WORDS = "a,b,br,code,del,em,font,i,img,s,span,strike,strong,sub,sup,u";
const CELLS = "caption,tbody,td,tfoot,th,thead,tr";

/**
 * Makes a copied text of another program read here as it did there, with our look: of its styles only
 * those stay that say something. Nothing of other hosts comes along: a picture becomes a link to it.
 */
export function cleanForeignText(html: string): string {
  // Copied in an editor like this one, where all of it has its meaning.
  if (html.includes("data-pm-slice")) {
    // Pictures that are being sent have addresses that would be taken away.
    const kept = purify(html.replaceAll(' src="blob:', ' src="#blob:')).innerHTML;
    return kept.replaceAll(' src="#blob:', ' src="blob:');
  }
  const isOfWordProcessor = SIGNS.test(html);
  const marked = html
    .replace(BULLETS, "<i data-bullet>$1</i>")
    .replace(/<(\/?)o:p>/g, "<$1span>")
    .replaceAll(EDGE, "");
  const body = DOMPurify.sanitize(marked, {
    RETURN_DOM: true,
    ALLOWED_TAGS: `${BLOCKS},${WORDS},${CELLS}`.split(","),
    ALLOWED_ATTR: [...KEPT_ATTRIBUTES, "style"],
    ADD_FORBID_CONTENTS: ["button", "select", "textarea"],
  });
  if (!body) return "";
  for (const element of body.querySelectorAll<HTMLElement>("[style]")) {
    if (element.style.display === "none") element.remove();
  }
  for (const image of body.querySelectorAll("img")) keepOrLink(image);
  makeLists(body as HTMLElement);
  for (const element of body.querySelectorAll<HTMLElement>("*")) {
    makeMarks(element, isOfWordProcessor);
  }
  for (const box of [...body.querySelectorAll(BOXES)].reverse()) openBox(box);
  for (const line of body.querySelectorAll("br")) makeEmptyLine(line);
  for (const table of body.querySelectorAll("table")) {
    const figure = body.ownerDocument.createElement("figure");
    figure.className = "table";
    table.replaceWith(figure);
    figure.append(table);
  }
  return body.innerHTML;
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
  const isLink = name && /^https?:/.test(address) && !image.closest("a");
  const link = image.ownerDocument.createElement("a");
  link.href = address;
  link.textContent = name;
  image.replaceWith(isLink ? link : name);
}

/** Boxes are only for the layout of a page. What stands in one is a paragraph or has its own blocks. */
function openBox(box: Element): void {
  if (box.querySelector(BLOCKS) || !box.textContent?.trim()) box.replaceWith(...box.childNodes);
  else {
    const paragraph = box.ownerDocument.createElement("p");
    paragraph.append(...box.childNodes);
    box.replaceWith(paragraph);
  }
}

/** A break between two blocks is an empty line. In a paragraph of its own, another one would follow it. */
function makeEmptyLine(line: Element): void {
  const { previousSibling, previousElementSibling: block, nextSibling } = line;
  if (block !== previousSibling || !block?.matches(BLOCKS) || !nextSibling) return;
  line.replaceWith(line.ownerDocument.createElement("p"));
}

/** "mso-list:l0 level2 lfo1" names the list and the depth, and the bullet tells the kind. */
function makeLists(body: HTMLElement): void {
  const create = (tag: string) => body.ownerDocument.createElement(tag);
  let open: HTMLElement[] = [];
  let lastList = "";
  for (const paragraph of body.querySelectorAll<HTMLElement>("p, h1, h2, h3, h4, h5, h6")) {
    const style = paragraph.getAttribute("style") ?? "";
    const [, list = "", level] = /mso-list:\s*([^\s:;]+) level(\d+)/.exec(style) ?? [];
    if (!level) {
      open = [];
      continue;
    }
    const bullet = paragraph.querySelector("[data-bullet]");
    const tag = /^\s*\(?[\da-z]{1,4}[.)]/i.test(bullet?.textContent ?? "") ? "ol" : "ul";
    bullet?.remove();
    if (list !== lastList || paragraph.previousElementSibling !== open[0]) open = [];
    lastList = list;
    open.length = Math.min(open.length, Number(level));
    while (open.length < Number(level)) {
      const inner = create(tag);
      const outer = open.at(-1);
      if (outer) (outer.lastElementChild ?? outer.appendChild(create("li"))).append(inner);
      else paragraph.before(inner);
      open.push(inner);
    }
    const item = create("li");
    item.append(...paragraph.childNodes);
    open.at(-1)!.append(item);
    paragraph.remove();
  }
}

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
