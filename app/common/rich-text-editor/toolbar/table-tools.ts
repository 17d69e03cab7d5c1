/*
 * Makes the toolbar's tools for a table: menus for columns and rows, buttons for cells and for
 * removing the table, and two that open dialogs. Each change is a function on a chain of commands,
 * which buttons use both for a trial and for the real run. The dialogs are left to editCells and
 * editTable.
 */
import {
  mdiTableCog,
  mdiTableColumn,
  mdiTableColumnPlusAfter,
  mdiTableColumnPlusBefore,
  mdiTableColumnRemove,
  mdiTableEdit,
  mdiTableHeadersEye,
  mdiTableMergeCells,
  mdiTableRemove,
  mdiTableRow,
  mdiTableRowPlusAfter,
  mdiTableRowPlusBefore,
  mdiTableRowRemove,
  mdiTableSplitCell,
} from "@quasar/extras/mdi-v7";
import type { ChainedCommands } from "@tiptap/core";
import type { RichText } from "../rich-text";
import { editCells, editTable } from "./table-properties";
import { labelOf, menuTool, type Tool } from "./tool";

/**
 * Must do nothing but add commands to the chain it gets, since command also calls it just to find
 * out whether it would work.
 */
type Change = (chain: ChainedCommands) => ChainedCommands;

const command = (name: string, icon: string, change: Change): Tool => ({
  label: labelOf(name),
  icon,
  // A trial run that leaves the text alone. Merging, for instance, is off until the selected cells
  // can be merged.
  isOff: ({ editor }) => !change(editor.can().chain()).run(),
  run: ({ editor }) => change(editor.chain().focus()).run(),
});

/**
 * Each entry is the name of its label, its icon and its change. The entries are made anew whenever
 * the menu opens, and they are not tried beforehand as those of command are.
 */
const menu = (name: string, icon: string, changes: [string, string, Change][]): Tool =>
  menuTool({ label: labelOf(name), icon }, ({ editor }) =>
    changes.map(([choice, sign, change]) => ({
      text: labelOf(choice),
      icon: sign,
      // Needs no focus() in the chain, because menuTool gives the focus back once the sheet is
      // done.
      onTap: () => change(editor.chain()).run(),
    })),
  );

export const tableTools = (): Tool[] => [
  menu("column", mdiTableColumn, [
    ["column_head", mdiTableHeadersEye, (chain) => chain.toggleHeaderColumn()],
    ["column_before", mdiTableColumnPlusBefore, (chain) => chain.addColumnBefore()],
    ["column_add", mdiTableColumnPlusAfter, (chain) => chain.addColumnAfter()],
    ["column_remove", mdiTableColumnRemove, (chain) => chain.deleteColumn()],
  ]),
  menu("row", mdiTableRow, [
    ["row_head", mdiTableHeadersEye, (chain) => chain.toggleHeaderRow()],
    ["row_before", mdiTableRowPlusBefore, (chain) => chain.addRowBefore()],
    ["row_add", mdiTableRowPlusAfter, (chain) => chain.addRowAfter()],
    ["row_remove", mdiTableRowRemove, (chain) => chain.deleteRow()],
  ]),
  command("cells_merge", mdiTableMergeCells, (chain) => chain.mergeCells()),
  command("cell_split", mdiTableSplitCell, (chain) => chain.splitCell()),
  properties("cell_properties", mdiTableEdit, editCells),
  properties("table_properties", mdiTableCog, editTable),
  command("table_remove", mdiTableRemove, (chain) => chain.deleteTable()),
];

/**
 * Has no isOff of its own. The edit gets the whole text, as it looks up its blocks itself.
 */
function properties(name: string, icon: string, edit: (text: RichText) => unknown): Tool {
  return { label: labelOf(name), icon, opens: "dialog", run: edit };
}
