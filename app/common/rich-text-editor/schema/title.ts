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

const isForTitle = (state: EditorState) =>
  state.selection instanceof AllSelection || isInTitle(state);

/** The first line that is pasted into a title belongs to it, and the others to the text. */
const splitFirstLine = (slice: Slice, { state }: EditorView): Slice =>
  isForTitle(state) ? withLineFirst(slice, state) : slice;

/**
 * What is pasted behind words goes on in their line. Of a list or quote, the editor would leave an empty line, as
 * no text with a title may begin with one.
 */
function goOnInLine(view: EditorView, _: ClipboardEvent, slice: Slice): boolean {
  clearAll(view);
  const { state } = view;
  const { $from } = state.selection;
  if (slice.openStart < 2 || $from.depth !== 1 || $from.parentOffset === 0) return false;
  const change = state.tr.replaceSelection(withLineFirst(slice, state));
  view.dispatch(change.scrollIntoView().setMeta("paste", true).setMeta("uiEvent", "paste"));
  return true;
}

/** Begins with words that can go on in a line, also where they stood in a list or quote. */
function withLineFirst(slice: Slice, state: EditorState): Slice {
  const { line, below } = takeFirstLine(slice.content);
  if (!line) return slice;
  const { paragraph } = state.schema.nodes;
  const lines = isForTitle(state) ? splitAtBreak(line) : [line];
  const blocks = lines.map((words) => paragraph!.create(null, words)).concat(below.content);
  // Words behind the cursor can't go on in a table: without a line of their own, nothing would be pasted.
  if (state.selection.$to.nodeAfter && endsClosed(below)) blocks.push(paragraph!.create());
  const content = Fragment.from(blocks);
  return new Slice(content, 1, Slice.maxOpen(content, false).openEnd);
}

function endsClosed({ lastChild }: Fragment): boolean {
  return Boolean(lastChild?.isBlock && (isClosed(lastChild) || endsClosed(lastChild.content)));
}

/** Also out of a list or quote, which goes on without it. */
function takeFirstLine(content: Fragment): { line?: Fragment; below: Fragment } {
  const block = content.firstChild;
  if (!block?.isBlock || block.type.spec.isolating) return { below: content };
  const others = content.cut(block.nodeSize);
  if (block.isTextblock) return { line: block.content, below: others };
  const { line, below } = takeFirstLine(block.content);
  const inner = below.childCount === 1 && below.firstChild;
  // An item of which only a list is left would be an empty bullet: the items of that list take its place.
  if (inner && inner.firstChild?.type === block.type) {
    return { line, below: inner.content.append(others) };
  }
  const rest = below.size > 0 ? block.type.createAndFill(block.attrs, below) : null;
  return { line, below: Fragment.from(rest).append(others) };
}

/** A title has no second line. */
function splitAtBreak(line: Fragment): Fragment[] {
  let end = line.size;
  line.forEach(({ type }, offset) => {
    if (type.name === "hardBreak") end = Math.min(end, offset);
  });
  const rest = line.cut(end + 1);
  return rest.size > 0 ? [line.cut(0, end), rest] : [line.cut(0, end)];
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
        handlePaste: goOnInLine,
        transformPasted: splitFirstLine,
      },
    }),
  ],
});
