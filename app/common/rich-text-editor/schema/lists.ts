/*
 * Sets up bullet, numbered and to-do lists that carry their stored attributes along. A ul with
 * checkboxes is claimed as a to-do list by a raised priority, and its items are read by their own
 * rule only inside such a list. Before that, the text of each item is brought into the shape of a
 * paragraph with nested lists behind it.
 */
import { wrappingInputRule } from "@tiptap/core";
import {
  BulletList,
  ListItem,
  ListKeymap,
  OrderedList,
  TaskItem,
  TaskList,
} from "@tiptap/extension-list";
import { Plugin } from "@tiptap/pm/state";
import { t } from "@/base/language/texts";
import { keepStored, writeAttributes } from "../text/stored-attributes";
import { keepingBlock } from "./text-blocks";

const KeepingOrderedList = keepingBlock(OrderedList, "ol").extend({
  // "24. " begins a date.
  addInputRules() {
    // Only "1. " at the start of a block begins a list, and it is not joined to a numbered list
    // right above.
    return [wrappingInputRule({ find: /^1\.\s$/, type: this.type, joinPredicate: () => false })];
  },
  addAttributes: () => ({
    start: {
      default: 1,
      parseHTML: (element) => Number(element.getAttribute("start") ?? 1),
      rendered: false,
    },
    ...keepStored,
  }),
});

const CHECKBOX = ":scope > li > label > input[type=checkbox]";

const TodoList = TaskList.extend({
  addAttributes: () => keepStored,
  parseHTML: () => [
    {
      tag: "ul",
      priority: 60,
      // One item with a checkbox is enough for the whole ul; false leaves it to other rules.
      getAttrs: (element) => (element.querySelector(CHECKBOX) ? null : false),
    },
  ],
  renderHTML: ({ node }) => ["ul", { class: "to-do", ...writeAttributes(node) }, 0],
});

const TodoItem = TaskItem.extend({
  addAttributes: () => ({
    ...keepStored,
    checked: {
      default: false,
      keepOnSplit: false,
      rendered: false,
      parseHTML: (element) => element.querySelector(":scope > label > input[checked]") !== null,
    },
  }),
  parseHTML: () => [{ tag: "li", priority: 60, context: "taskList/", contentElement: textOfItem }],
  renderHTML({ node }) {
    const mark = node.attrs.checked ? { checked: "checked" } : {};
    const box = ["input", { type: "checkbox", ...mark }];
    return ["li", writeAttributes(node), ["label", box], ["div", 0]];
  },
  addProseMirrorPlugins: () => [
    // The line beside a tick is stored without alignment and the like, so that it has none here either.
    new Plugin({
      // The first child of an item lies one position behind the item's start. Setting an attribute
      // moves nothing, so positions found in doc stay right in tr.
      appendTransaction(changes, _, { doc, tr }) {
        if (!changes.some(({ docChanged }) => docChanged)) return null;
        doc.descendants((node, position) => {
          const isStyled = node.type.name === "taskItem" && node.firstChild!.attrs.stored;
          if (isStyled) tr.setNodeAttribute(position + 1, "stored", null);
          return !node.isTextblock;
        });
        // ProseMirror asks again after each appended change; null, once nothing is left to clear,
        // ends that.
        return tr.docChanged ? tr : null;
      },
    }),
  ],
}).configure({
  nested: true,
  // As readers hear it.
  a11y: {
    checkboxLabel: ({ firstChild }) =>
      firstChild?.textContent || t("rich-text-editor.tool.todo_list"),
  },
});

/** The text stands in the label, nested lists behind it. In a copied item, both stand in a box of their own. */
function textOfItem(item: globalThis.Node): HTMLElement {
  // Rearranges a copy, so that the markup being parsed stays whole.
  const content = item.cloneNode(true) as HTMLElement;
  const label = content.querySelector(":scope > label");
  const box = content.querySelector<HTMLElement>(":scope > label + div");
  // This is the shape renderHTML writes: the label holds only the checkbox, and the div beside it
  // holds all the content.
  if (box && !label!.textContent) return box;
  label?.querySelector("input")?.remove();
  const text = label?.querySelector(":scope > span") ?? label;
  const first = content.ownerDocument.createElement("p");
  first.append(...(text?.childNodes ?? []));
  // A label with "Milk" before a nested ul becomes a p with "Milk" before that ul. An item without
  // a label comes back unchanged.
  label?.replaceWith(first);
  return content;
}

export const lists = [
  keepingBlock(BulletList, "ul"),
  KeepingOrderedList,
  keepingBlock(ListItem, "li"),
  TodoList,
  TodoItem,
  ListKeymap,
];
