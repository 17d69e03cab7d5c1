import { Editor, type EditorEvents } from "@tiptap/core";
import { PLUGIN_KEY } from "@tiptap/extensions";
import { closeHistory } from "@tiptap/pm/history";
import { Fragment, type Node, Slice } from "@tiptap/pm/model";
import { EditorState, Selection, TextSelection } from "@tiptap/pm/state";
import type { EditorView } from "@tiptap/pm/view";
import { cleanForeignText, isCopyOfEditor } from "./paste/foreign-text";
import { plainTextToHtml } from "./paste/plain-text";
import { goBehind, isInLabel } from "./schema/pictures";
import { type SchemaOptions, schemaOf } from "./schema/schema";
import { isInTitle } from "./schema/title";
import { readBlocks, readText, withoutTitle } from "./text/read-text";
import { type StoredAttributes, withStyle } from "./text/stored-attributes";
import { writeFragment, writeText } from "./text/write-text";
import { BrowserEdits } from "./typing/browser-edits";
import { Emoticons } from "./typing/emoticons";
import { EnterOverBlocks } from "./typing/enter-over-blocks";
import { ListNumbers } from "./typing/list-numbers";

/** What the surroundings want to know first. Who answers yes has taken it: the editor does nothing then. */
interface EditorHooks {
  onKey?(event: KeyboardEvent): boolean;
  onPaste?(event: ClipboardEvent): boolean;
  /** Answers what of it the text can hold. */
  onPastedHtml?(html: string): string;
  onDrop?(event: DragEvent): boolean;
  onChange?(): void;
  onFocus?(event: EditorEvents["focus"]): void;
}

export interface RichTextOptions extends SchemaOptions {
  /** Names the text for those who only hear it. */
  label?(): string;
}

const belowTitle = (doc: Node) => doc.cut(doc.firstChild!.nodeSize);

/** Undoing what comes now leaves what was typed right before it. */
function beginStep({ state, dispatch }: EditorView): false {
  dispatch(closeHistory(state.tr));
  return false;
}

/** A stored text that is being edited. What nobody has touched comes back as it was, letter for letter. */
export class RichText {
  readonly editor: Editor;
  private loadedHtml: string;
  private loadedDoc!: Node;
  /** What is being pasted or dropped, as plain text. */
  private copiedWords?: string;

  constructor(
    element: HTMLElement,
    html: string,
    options: RichTextOptions,
    hooks: EditorHooks = {},
  ) {
    this.loadedHtml = html;
    this.editor = new Editor({
      element,
      extensions: [...schemaOf(options), BrowserEdits, Emoticons, EnterOverBlocks, ListNumbers],
      onBeforeCreate: ({ editor }) => {
        this.loadedDoc = readText(html, editor.schema);
        // A node is taken as it is.
        editor.options.content = this.loadedDoc as never;
      },
      onUpdate: () => hooks.onChange?.(),
      onFocus: (event) => hooks.onFocus?.(event),
      editorProps: {
        attributes: () => ({
          class: "vl-prose",
          role: "textbox",
          "aria-multiline": "true",
          ...(options.label && { "aria-label": options.label() }),
        }),
        handleKeyDown: (_, event) => hooks.onKey?.(event) ?? false,
        handlePaste: (_, event) => hooks.onPaste?.(event) ?? false,
        // The usual hook for drops hears only of those over the text itself.
        handleDOMEvents: {
          cut: beginStep,
          paste: (view, event) => {
            this.copiedWords = event.clipboardData?.getData("text/plain");
            return beginStep(view);
          },
          drop: (_, event) => {
            this.copiedWords = event.dataTransfer?.getData("text/plain");
            if (event.dataTransfer?.files.length) this.goBelow(event);
            const isTaken = hooks.onDrop?.(event) ?? false;
            if (isTaken) event.preventDefault();
            return isTaken;
          },
          dragover(_, event) {
            if (event.dataTransfer?.types.includes("Files")) event.preventDefault();
            return false;
          },
        },
        clipboardTextParser: (words) =>
          Slice.maxOpen(
            readBlocks(this.withLastBreaks(plainTextToHtml(words)), this.editor.schema),
          ),
        transformPastedHTML: (html) => {
          const clean = cleanForeignText(html, this.copiedWords);
          const pasted = isCopyOfEditor(html) ? this.withLastBreaks(clean) : clean;
          return hooks.onPastedHtml?.(pasted) ?? pasted;
        },
      },
    });
  }

  /** The text as it stands now. */
  get html(): string {
    const { doc } = this.editor.state;
    return doc.eq(this.loadedDoc) ? this.loadedHtml : writeText(doc);
  }

  /** Title and text apart. */
  get parts(): { title: string; body: string } {
    const { doc } = this.editor.state;
    const body = belowTitle(doc);
    const loadedHtml = body.eq(belowTitle(this.loadedDoc)) && withoutTitle(this.loadedHtml);
    return { title: doc.firstChild!.textContent, body: loadedHtml || writeText(body) };
  }

  get titleEnd(): number {
    return this.editor.state.doc.firstChild!.nodeSize - 1;
  }

  /** Whether the title is being written. */
  get isInTitle(): boolean {
    return isInTitle(this.editor.state);
  }

  /** Shows its label and placeholders in the language of now. */
  translate(): void {
    const { state, view } = this.editor;
    // The placeholders are made once. Without their plugin they are forgotten, with it made again.
    const others = state.plugins.filter((plugin) => plugin.spec.key !== PLUGIN_KEY);
    const { plugins } = state;
    view.updateState(state.reconfigure({ plugins: others }).reconfigure({ plugins }));
  }

  /** Begins anew with another text: nothing can bring the former one back. */
  load(html: string): void {
    const { state, view } = this.editor;
    this.loadedHtml = html;
    this.loadedDoc = readText(html, state.schema);
    view.updateState(EditorState.create({ doc: this.loadedDoc, plugins: state.plugins }));
  }

  /** Without formats, up to a place or the end. */
  wordsUntil(place = this.editor.state.doc.content.size): string {
    const words = this.editor.state.doc.textBetween(0, place, "\n\n", "\n");
    return words.replaceAll("\u00a0", " ");
  }

  /** From behind so many signs until behind so many, or to the end. */
  select(start: number, end: number): void {
    const [from, to] = [this.placeBehind(start), this.placeBehind(end)];
    this.editor.commands.setTextSelection({ from, to });
  }

  private placeBehind(count: number): number {
    let first = 0;
    let last = this.editor.state.doc.content.size;
    while (first < last) {
      const middle = Math.floor((first + last) / 2);
      if (this.wordsUntil(middle).length < count) first = middle + 1;
      else last = middle;
    }
    return first;
  }

  /**
   * At the end of a stored block, a break shows no line. In what is pasted, it ends one. Where no words follow, the very
   * last would only begin an empty one.
   */
  private withLastBreaks(html: string): string {
    const next = this.editor.state.selection.$to.nodeAfter;
    const hasWordsBehind = next && next.type.name !== "hardBreak";
    const pasted = hasWordsBehind ? html : html.replace(/<br>((<\/\w+>)+\s*)$/, "$1");
    return pasted.replace(/<br>(?=<\/)/g, "<br><span></span>");
  }

  /** Files that are dropped stand below the lines on which they fell. */
  private goBelow({ clientX: left, clientY: top }: DragEvent): void {
    const { state, view } = this.editor;
    const place = view.posAtCoords({ left, top });
    if (!place) return;
    const $place = state.doc.resolve(place.pos);
    const $end = $place.parent.isTextblock ? state.doc.resolve($place.end()) : $place;
    view.dispatch(state.tr.setSelection(Selection.near($end)));
  }

  /** What is selected, as a text of its own. */
  get selected(): string {
    return writeFragment(this.editor.state.selection.content().content);
  }

  /** Puts a text in the place of what is selected. A single paragraph goes into the line. */
  replaceSelection(html: string): void {
    const content = readBlocks(html, this.editor.schema);
    const isLine = content.childCount === 1 && content.firstChild!.type.name === "paragraph";
    const inserted = isLine ? content.firstChild!.content : content;
    this.editor.chain().focus().insertContent(inserted.toJSON()).run();
  }

  /** Puts a text in the place of all that is there. The title stays, unless the new text has one. */
  replaceAll(html: string): void {
    const { state, view } = this.editor;
    const read = readText(html, state.schema);
    const isTitleKept = state.schema.nodes.title && !read.firstChild!.textContent;
    const [start, firstNew] = isTitleKept
      ? [state.doc.firstChild!.nodeSize, read.firstChild!.nodeSize]
      : [0, 0];
    // Copies are no text that somebody has stored.
    const content = Fragment.fromJSON(state.schema, read.content.cut(firstNew).toJSON());
    const change = state.tr.replaceWith(start, state.doc.content.size, content);
    view.dispatch(change.setSelection(Selection.atEnd(change.doc)));
    view.focus();
  }

  /** Puts a picture, film or table behind what is selected. Writing goes on in it, or behind it. */
  insertBlock(html: string): void {
    const { state, view } = this.editor;
    const read = readBlocks(html, state.schema).firstChild!;
    // A copy is no text that somebody has stored.
    const block = read.type.create(read.attrs, read.content);
    const { $to } = state.selection;
    const behindSelected = isInLabel(state.selection) ? $to.after() : $to.pos;
    const change = state.tr.replaceRangeWith(behindSelected, behindSelected, block);
    let place = -1;
    change.doc.descendants((node, position) => {
      if (node === block) place = position;
      return place < 0;
    });
    const behind = place + block.nodeSize;
    if (!change.doc.resolve(behind).nodeAfter) {
      change.insert(behind, state.schema.nodes.paragraph!.create());
    }
    const writing = TextSelection.findFrom(change.doc.resolve(place + 1), 1, true);
    if (writing) change.setSelection(writing);
    view.dispatch(change.scrollIntoView());
    view.focus();
  }

  /** With the format that holds at the cursor. */
  insertText(text: string): void {
    const { state, view } = this.editor;
    const change = goBehind(state.selection, state.tr) ?? state.tr;
    change.replaceSelectionWith(state.schema.text(text), true);
    view.dispatch(change.scrollIntoView());
    view.focus();
  }

  /** Colours and fonts: a declaration on the selected words or, without any, on what is typed next. */
  styleText(property: string, value: string | null): void {
    const { state, view } = this.editor;
    const type = state.schema.marks.styledText!;
    const { from, to, empty, $from } = state.selection;
    const change = state.tr;
    const styled = (marks: readonly { attrs: { stored?: StoredAttributes | null } }[]) =>
      withStyle(marks[0]?.attrs.stored ?? null, property, value);
    const ofType = (node: Pick<Node, "marks">) => node.marks.filter((mark) => mark.type === type);

    if (empty) {
      const marks = (state.storedMarks ?? $from.marks()).filter((mark) => mark.type === type);
      change.addStoredMark(type.create({ stored: styled(marks) }));
    } else {
      state.doc.nodesBetween(from, to, (node, position) => {
        if (!node.isText) return;
        const start = Math.max(from, position);
        const end = Math.min(to, position + node.nodeSize);
        const stored = styled(ofType(node));
        change.removeMark(start, end, type);
        if (Object.keys(stored).length > 0) change.addMark(start, end, type.create({ stored }));
      });
    }
    view.dispatch(change);
    view.focus();
  }

  /** Changes the attributes of the selected blocks of these kinds. */
  styleBlocks(
    kinds: readonly string[],
    restyle: (stored: StoredAttributes | null) => StoredAttributes,
  ): void {
    const { state, view } = this.editor;
    const change = state.tr;
    const changed = new Set<number>();
    const style = (node: Node, position: number) => {
      if (!kinds.includes(node.type.name) || changed.has(position)) return;
      changed.add(position);
      const stored = node.attrs.stored as StoredAttributes | null;
      change.setNodeAttribute(position, "stored", restyle(stored));
    };
    for (const { $from, $to } of state.selection.ranges) {
      for (let depth = $from.depth; depth > 0; depth--) {
        style($from.node(depth), $from.before(depth));
      }
      state.doc.nodesBetween($from.pos, $to.pos, style);
    }
    view.dispatch(change);
  }

  destroy(): void {
    this.editor.destroy();
  }
}
