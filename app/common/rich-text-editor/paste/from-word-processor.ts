/** Signs of a word processor in copied text. */
const SIGNS = /class="?Mso|mso-|urn:schemas-microsoft-com:office/i;
/** What stands between them is the sign or number of a list item. */
const BULLETS = /<!(?:--)?\[if !supportLists\](?:--)?>([\s\S]*?)<!(?:--)?\[endif\](?:--)?>/g;
const KEPT_ATTRIBUTES = ["href", "src", "alt", "colspan", "rowspan", "start"];

/**
 * A word processor copies lists as paragraphs, and formats as styles. This makes lists of the ones and marks
 * of the others, and drops fonts and sizes. All other text comes back as it is.
 */
export function cleanWordProcessorText(html: string): string {
  if (!SIGNS.test(html)) return html;
  const marked = html.replace(BULLETS, "<i data-bullet>$1</i>").replace(/<(\/?)o:p>/g, "<$1span>");
  // In a document of its own, where no picture loads and nothing runs.
  const { body } = new DOMParser().parseFromString(marked, "text/html");
  for (const element of body.querySelectorAll("style, meta, link, xml, title")) element.remove();
  makeLists(body);
  for (const element of body.querySelectorAll<HTMLElement>("*")) makeMarks(element);
  for (const table of body.querySelectorAll("table")) {
    const figure = body.ownerDocument.createElement("figure");
    figure.className = "table";
    table.replaceWith(figure);
    figure.append(table);
  }
  return body.innerHTML;
}

/** "mso-list:l0 level2 lfo1" names the list and the depth, and the bullet tells the kind. */
function makeLists(body: HTMLElement): void {
  const create = (tag: string) => body.ownerDocument.createElement(tag);
  let open: HTMLElement[] = [];
  let lastList = "";
  for (const paragraph of body.querySelectorAll<HTMLElement>("p, h1, h2, h3, h4, h5, h6")) {
    const style = paragraph.getAttribute("style") ?? "";
    const [, list = "", level] = /mso-list:\s*(\S+) level(\d+)/.exec(style) ?? [];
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

function makeMarks(element: HTMLElement): void {
  const { localName, style } = element;
  const { textAlign } = style;
  const marks = marksOf(style, /^h[1-6]$/.test(element.parentElement?.localName ?? ""));
  const colors = colorsOf(style);
  for (const { name } of [...element.attributes]) {
    if (!KEPT_ATTRIBUTES.includes(name)) element.removeAttribute(name);
  }
  const isCell = /^t[dh]$/.test(localName);
  if (textAlign && !["left", "start"].includes(textAlign) && !isCell) {
    element.setAttribute("style", `text-align:${textAlign};`);
  }
  if (localName !== "span" && localName !== "font") return;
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
