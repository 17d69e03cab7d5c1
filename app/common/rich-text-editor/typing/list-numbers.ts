/*
 * Keeps a set of decorations that give list items their numbers for display, while the document
 * itself stays unchanged.
 */
import { Extension } from "@tiptap/core";
import type { Node } from "@tiptap/pm/model";
import { Plugin, PluginKey } from "@tiptap/pm/state";
import { Decoration, DecorationSet } from "@tiptap/pm/view";
import type { StoredAttributes } from "../text/stored-attributes";

/**
 * Lets the decorations prop find the set that the plugin keeps in its state.
 */
const key = new PluginKey<DecorationSet>("listNumbers");

/** Shows the numbers of lists that begin elsewhere than with 1, or that count down. */
export const ListNumbers = Extension.create({
  name: "listNumbers",
  addProseMirrorPlugins: () => [
    new Plugin({
      key,
      state: {
        init: (_, { doc }) => numbersIn(doc),
        // Counted afresh whenever the text changes, since a new item can shift all the others.
        // Moving the cursor reuses the old set.
        apply: (change, before) => (change.docChanged ? numbersIn(change.doc) : before),
      },
      props: { decorations: (state) => key.getState(state) },
    }),
  ],
});

function numbersIn(doc: Node): DecorationSet {
  const numbers: Decoration[] = [];
  doc.descendants((list, position) => {
    if (list.type.name === "orderedList") {
      const { start, stored } = list.attrs as { start: number; stored: StoredAttributes | null };
      const isReversed = stored?.reversed !== undefined;
      // The browser numbers such a list rightly by itself. The walk still goes on into it, for
      // lists within its items.
      if (start === 1 && !isReversed) return true;
      list.forEach((item, offset, index) => {
        // Counting down, three items that start at 1 get the places 2, 1, 0 and so the values 3,
        // 2, 1.
        const place = isReversed ? list.childCount - 1 - index : index;
        // The list begins at position, its content one further, and offset counts from there.
        const from = position + 1 + offset;
        const value = String((start || 1) + place);
        numbers.push(Decoration.node(from, from + item.nodeSize, { value }));
      });
    }
    // Blocks of text hold no lists, so the walk spares itself their content.
    return !list.isTextblock;
  });
  return DecorationSet.create(doc, numbers);
}
