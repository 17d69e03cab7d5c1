import { Editor, type EditorEvents } from "@tiptap/core";
import type { Node } from "@tiptap/pm/model";
import { EditorState, TextSelection } from "@tiptap/pm/state";
import { cleanWordProcessorText } from "./paste/from-word-processor";
import { type SchemaOptions, schemaOf } from "./schema/schema";
import { readText } from "./text/read-text";
import { type StoredAttributes, withStyle } from "./text/stored-attributes";
import { writeFragment, writeText } from "./text/write-text";
import { Emoticons } from "./typing/emoticons";
import { EnterOverBlocks } from "./typing/enter-over-blocks";
import { ListNumbers } from "./typing/list-numbers";

/** What the surroundings want to know first. Who answers yes has taken it: the editor does nothing then. */
export interface EditorHooks {
  onKey?(event: KeyboardEvent): boolean;
  onPaste?(event: ClipboardEvent): boolean;
  onDrop?(event: DragEvent): boolean;
  onChange?(): void;
  onFocus?(event: EditorEvents["focus"]): void;
}

export interface RichTextOptions extends SchemaOptions {
  /** Names the text for those who only hear it. */
  label?: string;
}

/** A stored text that is being edited. What nobody has touched comes back as it was, letter for letter. */
export class RichText {
  readonly editor: Editor;
  private loadedHtml: string;
  private loadedDoc!: Node;

  constructor(
    element: HTMLElement,
    html: string,
    options: RichTextOptions,
    hooks: EditorHooks = {},
  ) {
    this.loadedHtml = html;
    this.editor = new Editor({
      element,
      extensions: [...schemaOf(options), Emoticons, EnterOverBlocks, ListNumbers],
      onBeforeCreate: ({ editor }) => {
        this.loadedDoc = readText(html, editor.schema);
        // A node is taken as it is.
        editor.options.content = this.loadedDoc as never;
      },
      onUpdate: () => hooks.onChange?.(),
      onFocus: (event) => hooks.onFocus?.(event),
      editorProps: {
        attributes: {
          class: "vl-prose",
          role: "textbox",
          "aria-multiline": "true",
          ...(options.label && { "aria-label": options.label }),
        },
        handleKeyDown: (_, event) => hooks.onKey?.(event) ?? false,
        handlePaste: (_, event) => hooks.onPaste?.(event) ?? false,
        // The usual hook for drops hears only of those over the text itself.
        handleDOMEvents: {
          drop(_, event) {
            const isTaken = hooks.onDrop?.(event) ?? false;
            if (isTaken) event.preventDefault();
            return isTaken;
          },
          dragover(_, event) {
            if (event.dataTransfer?.types.includes("Files")) event.preventDefault();
            return false;
          },
        },
        transformPastedHTML: cleanWordProcessorText,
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
    const title = doc.firstChild!;
    return { title: title.textContent, body: writeText(doc.cut(title.nodeSize)) };
  }

  /** Begins anew with another text: nothing can bring the former one back. */
  load(html: string): void {
    const { state, view } = this.editor;
    this.loadedHtml = html;
    this.loadedDoc = readText(html, state.schema);
    view.updateState(EditorState.create({ doc: this.loadedDoc, plugins: state.plugins }));
  }

  /** What is selected, as a text of its own. */
  get selected(): string {
    return writeFragment(this.editor.state.selection.content().content);
  }

  /** Puts a text in the place of what is selected. A single paragraph goes into the line. */
  replaceSelection(html: string): void {
    const { content } = readText(html, this.editor.schema);
    const isLine = content.childCount === 1 && content.firstChild!.type.name === "paragraph";
    const inserted = isLine ? content.firstChild!.content : content;
    this.editor.chain().focus().insertContent(inserted.toJSON()).run();
  }

  /** With the format that holds at the cursor. */
  insertText(text: string): void {
    const { state, view } = this.editor;
    const change = state.tr.replaceSelectionWith(state.schema.text(text), true);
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

  /** Words below a picture. Taking them away deletes them. */
  toggleCaption(): void {
    const { state, view } = this.editor;
    const { $from } = state.selection;
    const isSelected = state.doc.nodeAt($from.pos)?.type.name === "figure";
    const start = isSelected ? $from.pos : $from.before($from.depth);
    const figure = state.doc.nodeAt(start);
    if (figure?.type.name !== "figure") return;
    const content = start + 1 + figure.firstChild!.nodeSize;
    const change = state.tr;
    if (figure.childCount > 1) change.delete(content, content + figure.child(1).nodeSize);
    else {
      change.insert(content, state.schema.nodes.caption!.create());
      change.setSelection(TextSelection.create(change.doc, content + 1));
    }
    view.dispatch(change);
    view.focus();
  }

  destroy(): void {
    this.editor.destroy();
  }
}
