/*
 * Paragraphs, headings, quotes, code, rules, line breaks and boxes, most of them blocks of the
 * packages that also keep the attributes of the element they were read from. Reading stores these
 * on the node and rendering writes them out again. On the way in, contentElement takes away the
 * filler of empty lines. keepingBlock joins all this for simple blocks and serves table cells too.
 * The code block also gets its own ways to turn paragraphs into lines and back.
 */
import { Node } from "@tiptap/core";
import { Blockquote } from "@tiptap/extension-blockquote";
import { CodeBlock } from "@tiptap/extension-code-block";
import { HardBreak } from "@tiptap/extension-hard-break";
import { Heading } from "@tiptap/extension-heading";
import { HorizontalRule } from "@tiptap/extension-horizontal-rule";
import { Paragraph } from "@tiptap/extension-paragraph";
import type { NodeType } from "@tiptap/pm/model";
import { TextSelection, type Transaction } from "@tiptap/pm/state";
import { keepStored, readAttributes, writeAttributes } from "../text/stored-attributes";

/**
 * An empty line is stored with a blank or break, which nobody wants beside what is typed into it. Readers don't see a
 * break at the end of a block either.
 */
function withoutBlank(element: HTMLElement): HTMLElement {
  const last = lastIn(element);
  const isFirst = !last?.previousSibling || last.previousSibling.nodeName === "BR";
  // A lone no-break blank goes, and so does one right after a break, or a break at the very end.
  // In a text node of a word and a no-break blank nothing is removed, as the whole node has to be
  // that blank.
  if (last?.nodeName !== "BR" && !(isFirst && last?.nodeValue === "\u00a0")) return element;
  // The removal is done on a copy, so that the tree being read stays as it was.
  const content = element.cloneNode(true) as HTMLElement;
  lastIn(content)!.remove();
  return content;
}

const FORMATS = "a,b,code,em,font,i,mark,s,small,span,strike,strong,sub,sup,u";

/** It may stand in a format, with a gap of the source behind it. */
function lastIn(parent: Element): ChildNode | null {
  let last = parent.lastChild;
  // Elements have no nodeValue, and the "-" in its place ends the search at them. A no-break blank
  // is not in the pattern either, so withoutBlank gets to see it.
  while (last && /^[ \t\r\n]*$/.test(last.nodeValue ?? "-")) last = last.previousSibling;
  return last instanceof Element && last.matches(FORMATS) ? lastIn(last) : last;
}

const contentElement = (element: globalThis.Node) => withoutBlank(element as HTMLElement);

/** A block that keeps the attributes of its element. */
export function keepingBlock(block: Node, tag: string): Node {
  return block.extend({
    parseHTML: () => [{ tag, contentElement }],
    addAttributes() {
      return { ...this.parent?.(), ...keepStored };
    },
    renderHTML: ({ node }) => [tag, writeAttributes(node), 0],
  });
}

/** A plain paragraph outside of boxes needs no sign that it had an element: in a list it becomes plain text. */
const KeepingParagraph = keepingBlock(Paragraph, "p").extend({
  addAttributes: () => ({
    stored: {
      ...keepStored.stored,
      // blocksOf reads from a div that hangs in no document: a paragraph at the top has that div
      // as parent and nothing above it. One in a list item has a grandparent, and keeps its sign
      // even without attributes.
      parseHTML: (element) =>
        element.attributes.length > 0 || element.parentElement?.parentElement
          ? readAttributes(element)
          : null,
    },
  }),
});

const KeepingHeading = Heading.extend({
  parseHTML() {
    return this.parent!()!.map((rule) => ({ ...rule, contentElement }));
  },
  addAttributes() {
    return { ...this.parent?.(), ...keepStored };
  },
  renderHTML: ({ node }) => [`h${node.attrs.level}`, writeAttributes(node), 0],
}).configure({ levels: [2, 3, 4, 1, 5, 6] });

const KeepingCode = CodeBlock.extend({
  addAttributes() {
    return { ...this.parent?.(), ...keepStored };
  },
  addCommands() {
    const commands = this.parent!();
    return {
      ...commands,
      // The first that returns true ends the row. joinInCode and splitCode return false before
      // they change anything, so the next one starts from an untouched transaction.
      toggleCodeBlock: (attributes) => (props) =>
        joinInCode(props.tr, this.type) ||
        splitCode(props.tr, this.type) ||
        commands.toggleCodeBlock!(attributes)(props),
    };
  },
  renderHTML: ({ node }) => [
    "pre",
    writeAttributes(node),
    ["code", { class: `language-${node.attrs.language ?? "plaintext"}` }, 0],
  ],
});

/** Several paragraphs become the lines of one box. */
function joinInCode(change: Transaction, code: NodeType): boolean {
  const { $from, $to } = change.selection;
  const range = $from.blockRange($to);
  if (!range || range.endIndex - range.startIndex < 2) return false;
  const { start, end, parent, startIndex, endIndex } = range;
  const blocks = parent.content.content.slice(startIndex, endIndex);
  const areLines = blocks.every(({ type }) => ["paragraph", "heading"].includes(type.name));
  // Breaks within a paragraph become new lines as well. An empty result is refused below, since
  // the schema can't make a text node without text.
  const lines = change.doc.textBetween(start, end, "\n", "\n");
  if (!areLines || !lines || !parent.canReplaceWith(startIndex, endIndex, code)) return false;
  change.replaceWith(start, end, code.create(null, code.schema.text(lines)));
  // Selects all the lines inside the new box, so that toggling again finds both ends in one code
  // block and splits it.
  change.setSelection(TextSelection.create(change.doc, start + 1, start + 1 + lines.length));
  return true;
}

/** The lines of a box become paragraphs again. */
function splitCode(change: Transaction, code: NodeType): boolean {
  const { $from, $to } = change.selection;
  if ($from.parent.type !== code || !$from.sameParent($to)) return false;
  const lines = $from.parent.textContent.split("\n");
  let place = $from.end();
  // From the last line to the first, so that places further up stay valid. In "a\nb\nc" the end is
  // 5 behind the start; minus 2 gives 3, the second line break. The block is split behind it, and
  // the break deleted.
  for (const line of lines.slice(1).reverse()) {
    place -= line.length + 1;
    change.split(place + 1).delete(place, place + 1);
  }
  // Each split adds two positions and each deleted break takes one away, so three lines end 2
  // further on than the box did.
  change.setBlockType($from.start(), $from.end() + lines.length - 1, code.schema.nodes.paragraph!);
  return true;
}

const KeepingLine = HorizontalRule.extend({
  addAttributes: () => keepStored,
  renderHTML: ({ node }) => ["hr", writeAttributes(node)],
});

/** Boxes of old texts, in which other blocks stand. */
const Box = Node.create({
  name: "box",
  group: "block",
  content: "block+",
  addAttributes: () => ({
    tag: { default: "div", parseHTML: ({ localName }) => localName, rendered: false },
    ...keepStored,
  }),
  // The low priority lets other rules for the same elements, such as figure, have them first.
  parseHTML: () => [
    {
      tag: "address,article,aside,center,dd,div,dl,dt,figcaption,figure,footer,header,main,nav,section",
      priority: 30,
      contentElement,
    },
  ],
  renderHTML: ({ node }) => [node.attrs.tag as string, writeAttributes(node), 0],
});

export const textBlocks = [
  KeepingParagraph,
  KeepingHeading,
  keepingBlock(Blockquote, "blockquote"),
  KeepingCode,
  KeepingLine,
  HardBreak,
  Box,
];
