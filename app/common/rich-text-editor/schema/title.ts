import { Node } from "@tiptap/core";
import { Fragment, Slice } from "@tiptap/pm/model";
import { AllSelection, type EditorState, Plugin } from "@tiptap/pm/state";
import type { EditorView } from "@tiptap/pm/view";
import { isClosed } from "../text/read-text";

export const isInTitle = ({ selection }: EditorState): boolean =>
  selection.$from.parent.type.name === "title";

/** What takes the place of everything begins in the title. */
function clearAll({ state, dispatch }: EditorView): false {
  if (state.selection instanceof AllSelection) dispatch(state.tr.deleteSelection());
  return false;
}

/** The first line that is pasted into a title belongs to it, and the others to the text. */
function splitFirstLine(slice: Slice, { state }: EditorView): Slice {
  const first = slice.content.firstChild;
  const isForTitle = state.selection instanceof AllSelection || isInTitle(state);
  if (!isForTitle || !first?.isTextblock) return slice;
  let end = first.content.size;
  first.forEach(({ type }, offset) => {
    if (type.name === "hardBreak") end = Math.min(end, offset);
  });
  const lines = [first.content.cut(0, end), first.content.cut(end + 1)]
    .filter(({ size }, index) => index === 0 || size > 0)
    .map((line) => state.schema.nodes.paragraph!.create(null, line));
  const content = Fragment.from(lines).append(slice.content.cut(first.nodeSize));
  return new Slice(content, 1, content.childCount === 1 ? 1 : slice.openEnd);
}

/** The first line of a text that has a title. Enter leads into the text, and Backspace back. */
export const Title = Node.create({
  name: "title",
  // Its keys come before those for new lines.
  priority: 200,
  content: "text*",
  marks: "",
  defining: true,
  // Whoever deletes at the beginning of the text would select it, and type over it.
  selectable: false,
  renderHTML: () => ["h1", 0],
  addKeyboardShortcuts() {
    const { editor } = this;
    const leaveTitle = () => {
      if (!isInTitle(editor.state)) return false;
      const $end = editor.state.doc.resolve(editor.state.selection.$from.after());
      const chain = editor.chain();
      if (isClosed($end.nodeAfter)) chain.insertContentAt($end.pos, { type: "paragraph" });
      return chain.focus($end.pos + 1).run();
    };
    return {
      Enter: leaveTitle,
      "Shift-Enter": leaveTitle,
      "Mod-Enter": leaveTitle,
      Backspace() {
        const { selection, doc } = editor.state;
        const titleEnd = doc.firstChild!.nodeSize - 1;
        if (!selection.empty || selection.from !== titleEnd + 2) return false;
        return editor.commands.joinBackward() || editor.commands.focus(titleEnd);
      },
      Delete() {
        const { selection, doc } = editor.state;
        const isAtEnd = selection.empty && selection.from === doc.firstChild!.nodeSize - 1;
        // The only paragraph would be selected, and typed over.
        return isAtEnd && (editor.commands.joinForward() || true);
      },
    };
  },
  addProseMirrorPlugins: () => [
    new Plugin({
      props: {
        handleTextInput: clearAll,
        handlePaste: clearAll,
        transformPasted: splitFirstLine,
      },
    }),
  ],
});
