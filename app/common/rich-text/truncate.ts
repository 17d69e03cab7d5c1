import { parseHtml } from "@/base/utils/parse-html";

/** How much of a text shows. */
export interface TextBudget {
  characters: number;
  lines: number;
}

/** So many characters a picture is worth. */
const PICTURE = 200;
const BLOCKS =
  "address, article, blockquote, dd, div, dt, figcaption, figure, h1, h2, h3, h4, h5, h6, hr, li, p, pre, section, tr";

/** The beginning of a rich text: it ends between two words, and all that it has begun is closed. */
export function truncate(html: string, budget: TextBudget): { html: string; isCut: boolean } {
  if (isShort(html, budget)) return { html, isCut: false };
  const body = parseHtml(html);
  const clipper = new Clipper(budget);
  clipper.clip(body);
  return clipper.isCut ? { html: body.innerHTML, isCut: true } : { html, isCut: false };
}

/** Most texts are, and a parser takes its time. A line begins with a tag or a break, if at all. */
function isShort(html: string, { characters, lines }: TextBudget): boolean {
  const breaks = html.match(/[<\n]/g)?.length ?? 0;
  return html.length <= characters && breaks < lines && !/<(img|video|iframe)/i.test(html);
}

class Clipper {
  isCut = false;
  private characters: number;
  private lines: number;
  /** Lines that begin as soon as something stands in them. */
  private newLines = 1;

  constructor(budget: TextBudget) {
    this.characters = budget.characters;
    this.lines = budget.lines;
  }

  /** Answers whether anything is left. */
  clip(element: Element): boolean {
    let isEmpty = true;
    for (const node of [...element.childNodes]) {
      const isKept = !this.isCut && this.take(node);
      if (isKept) isEmpty = false;
      else node.remove();
    }
    return !isEmpty;
  }

  private take(node: Node): boolean {
    if (node instanceof Text) return this.takeText(node);
    if (!(node instanceof Element)) return false;
    if (node.matches("img, video, iframe")) return this.hasRoom(PICTURE);
    if (node.matches("br")) {
      this.newLines++;
      return true;
    }
    const isBlock = node.matches(BLOCKS);
    if (isBlock) this.newLines ||= 1;
    const isKept = node.childNodes.length === 0 || this.clip(node);
    if (isBlock) this.newLines ||= 1;
    return isKept;
  }

  private takeText(text: Text): boolean {
    // The blanks between two blocks are not to be seen.
    if (!text.data.trim()) return true;
    const lines = text.data.split("\n");
    let end = 0;
    for (const [index, line] of lines.entries()) {
      if (index > 0) this.newLines++;
      if (line.trim() && !this.hasRoom(line.length)) {
        const beginning = this.newLines > 0 ? "" : beginningOf(line, this.characters);
        text.data = (text.data.slice(0, end) + beginning).trimEnd();
        return text.data !== "";
      }
      end += line.length + 1;
    }
    return true;
  }

  private hasRoom(characters: number): boolean {
    if (this.newLines <= this.lines) {
      this.lines -= this.newLines;
      this.newLines = 0;
    }
    this.isCut = this.newLines > 0 || characters > this.characters;
    if (!this.isCut) this.characters -= characters;
    return !this.isCut;
  }
}

/** Whole words or, of a very long one, whole signs. */
function beginningOf(line: string, length: number): string {
  const words = line.slice(0, length + 1).replace(/\S*$/, "");
  if (words.trim()) return words;
  let signs = "";
  for (const sign of line) {
    if (signs.length + sign.length > length) break;
    signs += sign;
  }
  return signs;
}
