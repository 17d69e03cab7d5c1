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

/** The words of a title that is copied alone are no heading elsewhere. */
function copyWords(slice: Slice): Slice {
  const { content } = slice;
  const isTitle = content.childCount === 1 && content.firstChild!.type.name === "title";
  return isTitle ? new Slice(content.firstChild!.content, 0, 0) : slice;
}

/** The first line that is pasted into a title belongs to it, and the others to the text. */
function splitFirstLine(slice: Slice, { state }: EditorView): Slice {
  const isForTitle = state.selection instanceof AllSelection || isInTitle(state);
  const { line, below } = takeFirstLine(slice.content);
  if (!isForTitle || !line) return slice;
  const paragraph = state.schema.nodes.paragraph!.create(null, line);
  // Of lines without a block of their own, the second begins with the break between them.
  const isBroken = below.firstChild?.firstChild?.type.name === "hardBreak";
  const content = Fragment.from(paragraph).append(isBroken ? below.cut(2) : below);
  return new Slice(content, 1, below.size > 0 ? slice.openEnd : 1);
}

/** Also out of a list or quote, which goes on without it. */
function takeFirstLine(content: Fragment): { line?: Fragment; below: Fragment } {
  const block = content.firstChild;
  if (!block?.isBlock || block.type.spec.isolating) return { below: content };
  const inside = block.isTextblock ? splitAtBreak(block.content) : takeFirstLine(block.content);
  const rest = inside.below.size > 0 ? block.type.createAndFill(block.attrs, inside.below) : null;
  return { ...inside, below: Fragment.from(rest).append(content.cut(block.nodeSize)) };
}

function splitAtBreak(content: Fragment): { line: Fragment; below: Fragment } {
  let end = content.size;
  content.forEach(({ type }, offset) => {
    if (type.name === "hardBreak") end = Math.min(end, offset);
  });
  return { line: content.cut(0, end), below: content.cut(end + 1) };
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
        transformCopied: copyWords,
      },
    }),
  ],
});
