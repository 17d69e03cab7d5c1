import { Node } from "@tiptap/core";
import {
  type EditorState,
  NodeSelection,
  Plugin,
  Selection,
  type Transaction,
} from "@tiptap/pm/state";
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
  _: EditorState,
  { selection, schema, tr }: EditorState,
) {
  const isMoved = changes.some((change) => ["paste", "drop"].includes(change.getMeta("uiEvent")));
  if (!isMoved || !(selection instanceof NodeSelection)) return null;
  const { node, to } = selection;
  if (node.isBlock && !selection.$to.nodeAfter) tr.insert(to, schema.nodes.paragraph!.create());
  return tr.setSelection(Selection.near(tr.doc.resolve(to)));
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
    new Plugin({ appendTransaction: goOnBehindMoved }),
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
