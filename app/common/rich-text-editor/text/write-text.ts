import type { DOMOutputSpec, Fragment, Mark, Node } from "@tiptap/pm/model";
import { columnsOf } from "../schema/tables";
import { sourceOf } from "./read-text";
import { type StoredAttributes, writeAttributes } from "./stored-attributes";

/**
 * Writes a text as it is stored. The usual way leads through the browser, which would write every colour
 * anew. Blocks that nobody has touched come back as they were read.
 */
export const writeText = (doc: Node): string => writeChildren(withoutLinesToCome(doc), true);

/** Nobody has written in the last lines yet: readers would see a gap there. */
function withoutLinesToCome(doc: Node): Node {
  const last = doc.lastChild!;
  if (last.type.name !== "paragraph" || sourceOf(last)) return doc;
  const isBroken = last.lastChild?.type.name === "hardBreak";
  const isToCome =
    doc.childCount > 1 &&
    last.content.size === 0 &&
    // A pasted one has an element without attributes.
    Object.keys((last.attrs.stored as StoredAttributes | null) ?? {}).length === 0;
  if (!isBroken && !isToCome) return doc;
  return withoutLinesToCome(doc.cut(0, doc.content.size - 2));
}

/** Writes part of a text, such as what is selected. */
export function writeFragment(content: Fragment): string {
  let html = "";
  content.forEach((node) => (html += writeNode(node, null, 0)));
  return html;
}

const escapeText = (text: string) =>
  text
    .replace(/&/g, "&amp;")
    .replace(/</g, "&lt;")
    .replace(/>/g, "&gt;")
    .replace(/\u00a0/g, "&nbsp;");
const escapeValue = (text: string) =>
  text
    .replace(/&/g, "&amp;")
    .replace(/"/g, "&quot;")
    .replace(/\u00a0/g, "&nbsp;");

const EMPTY_ELEMENTS = new Set(["br", "hr", "img"]);
/** Stands for what is inside an element. */
const INSIDE = "\0";

function startTag(tag: string, attributes: StoredAttributes): string {
  const written = Object.entries(attributes).map(
    ([name, value]) => ` ${name}="${escapeValue(value)}"`,
  );
  return `<${tag}${written.join("")}>`;
}

type Spec = [tag: string, ...rest: (StoredAttributes | 0 | Spec)[]];

/** Writes what a node or mark says of its element. */
function writeElement(spec: DOMOutputSpec, inside: string): string {
  const [tag, ...rest] = spec as unknown as Spec;
  const [first] = rest;
  const hasAttributes = typeof first === "object" && !Array.isArray(first);
  const start = startTag(tag, hasAttributes ? first : {});
  if (EMPTY_ELEMENTS.has(tag)) return start;
  const parts = (hasAttributes ? rest.slice(1) : rest) as (0 | Spec)[];
  const content = parts.map((part) =>
    part === 0 ? inside : writeElement(part as unknown as DOMOutputSpec, inside),
  );
  return `${start}${content.join("")}</${tag}>`;
}

const elementOf = (node: Node, inside: string) => writeElement(node.type.spec.toDOM!(node), inside);

function writeChildren(parent: Node, keepsSources = false): string {
  if (parent.inlineContent || parent.type.name === "figure") return writeLine(parent);
  let html = "";
  parent.forEach((node, _, index) => {
    html += (keepsSources && sourceOf(node)) || writeNode(node, parent, index);
  });
  return html;
}

/** A picture that is still being sent has an address that only this page knows. */
function isOnItsWay(node: Node): boolean {
  const picture = node.type.name === "figure" ? node.firstChild! : node;
  return writeAttributes(picture).src?.startsWith("blob:") ?? false;
}

function writeNode(node: Node, parent: Node | null, index: number): string {
  if (isOnItsWay(node)) return "";
  switch (node.type.name) {
    case "text":
      return inMarks(node, escapeText(node.text!));
    case "frozen":
    case "frozenInLine":
      return node.attrs.html as string;
    case "paragraph":
      return writeParagraph(node, parent, index);
    case "taskItem":
      return writeTodoItem(node);
    case "table":
      return writeTable(node);
    default:
      return inMarks(node, elementOf(node, node.isLeaf ? "" : writeChildren(node)));
  }
}

/** In a list item or cell, a single typed paragraph is plain text. */
function writeParagraph(node: Node, parent: Node | null, index: number): string {
  const inside = writeLine(node) || "&nbsp;";
  const isLooseText = (place: number) => {
    const neighbour = parent!.maybeChild(place);
    return Boolean(neighbour?.isTextblock && !neighbour.attrs.stored);
  };
  const isPlain =
    !node.attrs.stored &&
    parent &&
    parent.type.name !== "doc" &&
    !(index > 0 && isLooseText(index - 1)) &&
    !isLooseText(index + 1);
  return isPlain ? inside : elementOf(node, inside);
}

function writeTodoItem(node: Node): string {
  let rest = "";
  node.forEach((child, _, index) => {
    if (index > 0) rest += writeNode(child, null, index);
  });
  const { stored, checked } = node.attrs as { stored: StoredAttributes | null; checked: boolean };
  const mark: StoredAttributes = checked ? { checked: "checked" } : {};
  const box = startTag("input", { type: "checkbox", ...mark });
  const text = `<span>${writeLine(node.firstChild!)}</span>`;
  return `${startTag("li", stored ?? {})}<label>${box}${text}</label>${rest}</li>`;
}

function writeTable(node: Node): string {
  let rows = "";
  let part = "";
  node.forEach((row, _, index) => {
    // Browsers would show a head above the rows that stand before it.
    const isHeadBelow = row.attrs.part === "thead" && part !== "thead" && index > 0;
    const partOfRow = isHeadBelow ? "tbody" : (row.attrs.part as string);
    if (partOfRow !== part) rows += `${part && `</${part}>`}<${partOfRow}>`;
    part = partOfRow;
    rows += writeNode(row, node, index);
  });
  const start = startTag("table", (node.attrs.stored as StoredAttributes | null) ?? {});
  return `${start}${columnsOf(node)}${rows}</${part}></table>`;
}

/** Marks that neighbours share are opened once. */
function writeLine(parent: Node): string {
  let html = "";
  const opened: { mark: Mark; end: string }[] = [];
  const closeTo = (count: number) => {
    while (opened.length > count) html += opened.pop()!.end;
  };
  parent.forEach((node, _, index) => {
    let shared = 0;
    while (shared < opened.length && node.marks[shared]?.eq(opened[shared]!.mark)) shared++;
    closeTo(shared);
    for (const mark of node.marks.slice(shared)) {
      const [start = "", end = ""] = writeMark(mark, INSIDE).split(INSIDE);
      html += start;
      opened.push({ mark, end });
    }
    const bare = node.mark([]);
    if (!bare.isText) html += writeNode(bare, parent, index);
    else if (parent.type.spec.code) html += escapeText(bare.text!);
    else html += writeWords(bare.text!, parent, index);
  });
  closeTo(0);
  // Without words behind it, a break shows no line.
  return parent.lastChild?.type.name === "hardBreak" ? `${html}&nbsp;` : html;
}

/** Keeps the blanks that a reader of the text would drop: doubled ones, and those at an edge. */
function writeWords(text: string, parent: Node, index: number): string {
  const isEdge = (place: number) => {
    const neighbour = place < 0 ? null : parent.maybeChild(place);
    if (!neighbour || neighbour.type.name === "hardBreak") return true;
    return place < index && / $/.test(neighbour.text ?? "");
  };
  let words = text.replace(/ (?= )/g, "\u00a0");
  if (isEdge(index - 1)) words = words.replace(/^ /, "\u00a0");
  if (isEdge(index + 1)) words = words.replace(/ $/, "\u00a0");
  return escapeText(words).replace(/\n/g, "<br>");
}

const writeMark = (mark: Mark, inside: string) =>
  writeElement(mark.type.spec.toDOM!(mark, true), inside);

const inMarks = (node: Node, html: string) =>
  node.marks.reduceRight((inside, mark) => writeMark(mark, inside), html);
