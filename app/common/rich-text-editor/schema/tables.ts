/*
 * Tables, rows and cells that keep the attributes, column widths and caption they were read with.
 * Reading puts the markup of colgroup and caption into the table's before attribute, and the
 * section of a row into its part. columnsOf chooses between widths set on the cells of the first
 * row and those in before. TableView draws the result, both for renderHTML and as the view on
 * screen. The commands keep part in step with toggled headings and delete a table together with
 * its figure.
 */
import { Table, TableCell, TableHeader, TableRow } from "@tiptap/extension-table";
import type { Node } from "@tiptap/pm/model";
import { findTable } from "@tiptap/pm/tables";
import type { NodeView } from "@tiptap/pm/view";
import { purify } from "@/ui/links/clean-html";
import { keepStored, writeAttributes } from "../text/stored-attributes";
import { keepingBlock } from "./text-blocks";

/**
 * Widths that were dragged win. Those that were read stay as long as there are as many columns. A caption
 * inside the table stays with them.
 */
export function columnsOf(table: Node): string {
  const widths: number[] = [];
  // The first row is enough, as its cells give one entry for each column they span. A cell over
  // two columns without widths and one dragged to 120 make [0, 0, 120]: two bare cols and one of
  // 120px.
  table.firstChild?.forEach(({ attrs }) => {
    const { colwidth, colspan } = attrs as { colwidth: number[] | null; colspan: number };
    widths.push(...(colwidth ?? Array<number>(colspan).fill(0)));
  });
  if (widths.some(Boolean)) {
    const columns = widths.map((width) => (width ? `<col style="width:${width}px;">` : "<col>"));
    return `<colgroup>${columns.join("")}</colgroup>`;
  }
  const before = table.attrs.before as string;
  // The \b keeps colgroup itself from being counted. With two cols read and three columns by now,
  // 2 is not 3, and the colgroup is cut out of before.
  const hasSameColumns = (before.match(/<col\b/g) ?? []).length === widths.length;
  return hasSameColumns ? before : before.replace(/<colgroup.*<\/colgroup>/s, "");
}

const KeepingTable = Table.extend({
  addAttributes: () => ({
    ...keepStored,
    before: {
      default: "",
      rendered: false,
      parseHTML: (element) =>
        [...element.querySelectorAll(":scope > colgroup, :scope > caption")]
          .map(({ outerHTML }) => outerHTML)
          .join(""),
    },
  }),
  // Its words are no row.
  parseHTML: () => [{ tag: "table" }, { tag: "caption", ignore: true }],
  renderHTML: ({ node }) => new TableView(node),
  addCommands() {
    const commands = this.parent?.();
    return {
      ...commands,
      // A row of headings stands in the head of the table.
      toggleHeaderRow: () => (props) => {
        if (!commands?.toggleHeaderRow?.()(props)) return false;
        // Looked up after the cells have changed, on the same transaction, so the row already has
        // its new types. start lies just inside the table, which is where its first row begins.
        const table = findTable(props.tr.selection.$from);
        const row = table?.node.firstChild;
        const cells = row?.content.content ?? [];
        const part = cells.every(({ type }) => type.name === "tableHeader") ? "thead" : "tbody";
        if (table && props.dispatch) props.tr.setNodeAttribute(table.start, "part", part);
        return true;
      },
      // With its figure: the caption would be left over.
      deleteTable:
        () =>
        ({ state, tr, dispatch }) => {
          const { $from } = state.selection;
          for (let depth = $from.depth; depth > 0; depth--) {
            if ($from.node(depth).type.name !== "table") continue;
            const outer = $from.node(depth - 1).type.name === "figure" ? depth - 1 : depth;
            if (dispatch) tr.delete($from.before(outer), $from.after(outer));
            return true;
          }
          return false;
        },
    };
  },
  addNodeView:
    () =>
    ({ node }) =>
      new TableView(node),
}).configure({ View: null, resizable: true });

/** Shows attributes and widths of columns as they will be stored. */
class TableView implements NodeView {
  readonly dom = document.createElement("table");
  private readonly columns = this.dom.appendChild(document.createElement("colgroup"));
  readonly contentDOM = this.dom.appendChild(document.createElement("tbody"));

  constructor(private readonly node: Node) {
    this.draw(node);
  }

  update(next: Node): boolean {
    if (next.type !== this.node.type) return false;
    this.draw(next);
    return true;
  }

  /**
   * Redrawing changes attributes, columns and caption, which the editor would otherwise take for
   * edits and read again. Changes among the rows still reach it.
   */
  ignoreMutation({ type, target }: { type: string; target: globalThis.Node }): boolean {
    return type !== "selection" && !this.contentDOM.contains(target);
  }

  private draw(node: Node): void {
    for (const { name } of [...this.dom.attributes]) this.dom.removeAttribute(name);
    for (const [name, value] of Object.entries(writeAttributes(node))) {
      this.dom.setAttribute(name, value);
    }
    const widths = columnsOf(node).match(/<col\b[^>]*>/g) ?? [];
    this.columns.replaceChildren(
      ...widths.map((column) => {
        const element = document.createElement("col");
        // Takes 30% from width:30%; and 120 from width:120px;, as a width attribute has its pixels
        // without a unit.
        const width = /width\W+([\d.]+%?)/.exec(column)?.[1];
        if (width) element.setAttribute("width", width);
        return element;
      }),
    );
    this.dom.deleteCaption();
    const caption = /<caption\b.*<\/caption>/s.exec(node.attrs.before as string)?.[0];
    // The table around it is needed because HTML parsers drop a caption tag that stands alone. It
    // goes in front, as HTML wants the caption before the colgroup.
    if (caption) this.dom.prepend(purify(`<table>${caption}</table>`).querySelector("caption")!);
  }
}

/** The editor knows rows only, so that head, body and foot stand on the row. */
const KeepingRow = TableRow.extend({
  addAttributes: () => ({
    ...keepStored,
    part: {
      default: "tbody",
      rendered: false,
      parseHTML: ({ parentElement }) => parentElement?.localName ?? "tbody",
    },
  }),
  renderHTML: ({ node }) => ["tr", writeAttributes(node), 0],
});

/** The table keeps the widths that were read. Its cells would take those in percent for pixels. */
const keepingCell = (cell: typeof TableCell, tag: string) =>
  keepingBlock(cell, tag).extend({
    // A cell that is read starts without a width, so columnsOf goes by before until one is set in
    // the editor.
    addAttributes() {
      return { ...this.parent?.(), colwidth: { default: null, parseHTML: () => null } };
    },
  });

export const tables = [
  KeepingTable,
  KeepingRow,
  keepingCell(TableCell, "td"),
  keepingCell(TableHeader, "th"),
];
