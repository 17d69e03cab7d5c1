import { Node } from "@tiptap/core";
import { Fragment, Slice } from "@tiptap/pm/model";
import {
  type EditorState,
  NodeSelection,
  Plugin,
  Selection,
  TextSelection,
  type Transaction,
} from "@tiptap/pm/state";
import { ReplaceAroundStep } from "@tiptap/pm/transform";
import type { EditorView } from "@tiptap/pm/view";
import { isClosed } from "../text/read-text";
import { keepStored, writeAttributes } from "../text/stored-attributes";
import { showPicture } from "./picture-view";

const picture = (name: string, isInLine: boolean) =>
  Node.create({
    name,
    inline: isInLine,
    group: isInLine ? "inline" : "",
    draggable: isInLine,
    addAttributes: () => keepStored,
    parseHTML: () => [isInLine ? { tag: "img", priority: 40 } : { tag: "img", context: "figure/" }],
    renderHTML: ({ node }) => ["img", writeAttributes(node)],
    addNodeView: () => showPicture,
  });

/** Who selects the picture in a figure means the figure, which would be left over without it. */
function selectFigure(_: unknown, __: EditorState, { selection, tr }: EditorState) {
  if (!(selection instanceof NodeSelection) || selection.node.type.name !== "picture") return null;
  return tr.setSelection(NodeSelection.create(tr.doc, selection.$from.before()));
}

/** Who pastes or moves a picture or film writes on behind it, and not in its place. */
function goOnBehindMoved(
  changes: readonly Transaction[],
  before: EditorState,
  { selection, tr }: EditorState,
) {
  const events = changes.map((change) => change.getMeta("uiEvent") as unknown);
  const table = placeOfTable(selection);
  // A pasted table is as it should be: what comes next is not meant for its last cell.
  if (events.includes("paste") && table >= 0 && placeOfTable(before.selection) < 0) {
    const $table = tr.doc.resolve(table);
    // Nor for the first one of another table that follows.
    const isNext = selection.eq(Selection.near($table));
    const pasted = isNext && $table.nodeBefore ? table - $table.nodeBefore.nodeSize : table;
    return goBehind(NodeSelection.create(tr.doc, pasted), tr);
  }
  const isMoved = events.includes("paste") || events.includes("drop");
  return isMoved ? goBehind(selection, tr) : null;
}

/** So does who has come upon one, as with the Backspace key. */
function writeBehind({ state, dispatch }: EditorView): false {
  const change = goBehind(state.selection, state.tr);
  if (change) dispatch(change);
  return false;
}

/** Leads behind what is selected as a whole. */
export function goBehind(selection: Selection, change: Transaction): Transaction | null {
  if (!(selection instanceof NodeSelection)) return null;
  const { node, to, $to } = selection;
  if (node.isBlock && (!$to.nodeAfter || isClosed($to.nodeAfter))) {
    change.insert(to, change.doc.type.schema.nodes.paragraph!.create());
  }
  return change.setSelection(Selection.near(change.doc.resolve(to)));
}

/** Of the outermost one, with its figure. */
function placeOfTable({ $from }: Selection): number {
  for (let depth = 1; depth <= $from.depth; depth++) {
    if ($from.node(depth).type.spec.isolating) return $from.before(depth);
  }
  return -1;
}

/** Whoever has selected words and the table below them ended in its last cell: what follows is not to go on there. */
function endBehindTable(slice: Slice): Slice {
  const { content, openStart, openEnd } = slice;
  if (content.childCount < 2) return slice;
  return new Slice(content, openStart, Math.min(openEnd, Slice.maxOpen(content, false).openEnd));
}

const LABELS = ["title", "caption"];

export const isInLabel = ({ $to }: Selection): boolean => LABELS.includes($to.parent.type.name);

/** The words of a title or caption that are copied alone are no heading, and no picture, elsewhere. */
function copyWords(slice: Slice): Slice {
  const { firstChild, childCount } = slice.content;
  const label = firstChild?.type.name === "figure" ? firstChild.firstChild : firstChild;
  const isAlone = childCount === 1 && label && LABELS.includes(label.type.name);
  return isAlone ? new Slice(label.content, 0, 0) : slice;
}

/** What no title or caption can hold would part its words, or not be pasted at all. It stands below them. */
function pasteBelowLabel({ state, dispatch }: EditorView, _: ClipboardEvent, slice: Slice): false {
  const { $from, $to } = state.selection;
  const { firstChild } = slice.content;
  // The words of a cell go on in the line.
  const isBelow = slice.openStart < 2 && firstChild?.isBlock && isClosed(firstChild);
  if (isBelow && isInLabel(state.selection) && $from.sameParent($to)) {
    dispatch(state.tr.setSelection(TextSelection.create(state.doc, $to.end())));
  }
  return false;
}

/** Words of a caption that stay behind without their picture or table: the editor puts an empty picture above them. */
function freeCaptions(changes: readonly Transaction[], _: EditorState, { doc, tr }: EditorState) {
  if (!changes.some(({ docChanged }) => docChanged)) return null;
  const line = new Slice(Fragment.from(doc.type.schema.nodes.paragraph!.create()), 0, 0);
  doc.descendants((node, position, figure) => {
    const isEmpty = node.type.name === "picture" && !node.attrs.stored;
    if (isEmpty && figure!.childCount > 1) {
      const start = tr.mapping.map(position - 1);
      const end = start + figure!.nodeSize;
      // Before the words lie the starts of figure and caption and the picture, behind them the two ends.
      tr.step(new ReplaceAroundStep(start, end, start + 3, end - 2, line, 1));
    }
    return !node.isTextblock;
  });
  return tr.docChanged ? tr : null;
}

/** A picture or table that stands for itself, perhaps with words below it. */
const Figure = Node.create({
  name: "figure",
  group: "block",
  content: "(picture | table) caption?",
  marks: "link",
  isolating: true,
  // Who writes on behind the last table means the next paragraph, and no caption.
  allowGapCursor: false,
  draggable: true,
  addAttributes: () => keepStored,
  parseHTML: () => [
    {
      tag: "figure",
      getAttrs: (element) =>
        element.querySelector(":scope > img, :scope > a > img, :scope > table") ? null : false,
    },
  ],
  renderHTML: ({ node }) => ["figure", writeAttributes(node), 0],
  addProseMirrorPlugins: () => [
    new Plugin({ appendTransaction: selectFigure }),
    new Plugin({ appendTransaction: freeCaptions }),
    new Plugin({
      appendTransaction: goOnBehindMoved,
      props: {
        transformCopied: copyWords,
        transformPasted: endBehindTable,
        handlePaste: pasteBelowLabel,
        handleTextInput: writeBehind,
        handleDOMEvents: { compositionstart: writeBehind },
      },
    }),
  ],
});

const Caption = Node.create({
  name: "caption",
  content: "inline*",
  isolating: true,
  addAttributes: () => keepStored,
  parseHTML: () => [{ tag: "figcaption", context: "figure/" }],
  renderHTML: ({ node }) => ["figcaption", writeAttributes(node), 0],
});

export const pictures = [picture("picture", false), picture("image", true), Figure, Caption];
