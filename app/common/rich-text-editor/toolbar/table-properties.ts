/*
 * Lets people change the look of cells and tables in a dialog. editCells and editTable pair each
 * property with the block that holds it, and ask shows the present values and answers the
 * differences. These are then written into the stored style, for cells through styleBlocks and for
 * tables in a single transaction.
 */
import { t, type TextKey } from "@/base/language/texts";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import type { Property } from "../properties/text-properties.controller";
import type { RichText } from "../rich-text";
import { styleOf, withStyle } from "../text/stored-attributes";
import { blockAt, type Found, storedOf } from "./at-cursor";
import { colorsWith, OF_BACKGROUNDS } from "./colors";

const label = (name: string) => t(`rich-text-editor.table.${name}` as TextKey);

/** Each is one declaration of a style. The value without a name is what tables have by themselves. */
const choice = (property: string, name: string, options: Record<string, string>): Property => ({
  name: property,
  label: label(name),
  options: Object.entries(options).map(([value, text]) => ({ value, text: label(text) })),
});

/**
 * Shared by both widths of border. The whole string is the value that goes into the stored style,
 * so texts keep the wording they were written with.
 */
const LINE = "solid hsl(0, 0%, 60%)";

const background = (): Property => ({
  name: "background-color",
  label: t("rich-text-editor.tool.background_color"),
  options: [
    { value: "", text: t("rich-text-editor.color.none") },
    ...colorsWith(OF_BACKGROUNDS).map(({ text, color }) => ({ value: color, text })),
  ],
});
const border = () =>
  choice("border", "border", {
    "": "usual",
    none: "border_none",
    [`1px ${LINE}`]: "border_thin",
    [`3px ${LINE}`]: "border_thick",
  });

export async function editCells(text: RichText): Promise<void> {
  // The dialog starts from the values of this one cell. It must exist, so this may run only with
  // the cursor in a table.
  const cell = blockAt(text, "tableCell", "tableHeader")!;
  const changed = await ask(t("rich-text-editor.tool.cell_properties"), [
    [cell, background()],
    [cell, border()],
    [cell, choice("text-align", "align", { "": "usual", center: "center", right: "right" })],
    [cell, choice("vertical-align", "vertical", { "": "usual", top: "top", bottom: "bottom" })],
  ]);
  // Only changed properties are written, so whatever else the cells have stays as it is.
  for (const [, property, value] of changed) {
    text.styleBlocks(["tableCell", "tableHeader"], (stored) => withStyle(stored, property, value));
  }
}

export async function editTable(text: RichText): Promise<void> {
  const table = blockAt(text, "table")!;
  // Width and place belong to the figure around the table, if there is one, else to the table
  // itself. Background and border stay with the table.
  const figure = blockAt(text, "figure") ?? table;
  const changed = await ask(t("rich-text-editor.tool.table_properties"), [
    [
      figure,
      choice("width", "width", { "": "full", "75%": "large", "50%": "half", "25%": "small" }),
    ],
    [figure, choice("float", "place", { "": "usual", left: "left", right: "right" })],
    [table, background()],
    [table, border()],
  ]);
  const change = text.editor.state.tr;
  for (const [{ position }, property, value] of changed) {
    // Read from the transaction, not from the block found earlier: if width and float both change,
    // the second step must build on the style that the first one wrote. The positions still hold,
    // as setting an attribute moves nothing.
    const stored = storedOf({ node: change.doc.nodeAt(position)!, position });
    change.setNodeAttribute(position, "stored", withStyle(stored, property, value));
  }
  // One dispatch for all the changes, so they reach the editor together.
  text.editor.view.dispatch(change);
}

type Changed = [block: Found, property: string, value: string | null];

/** Answers only what has another value now. */
async function ask(title: string, asked: [Found, Property][]): Promise<Changed[]> {
  // Keyed by the name of the property alone, so no two entries may share a name, even if they
  // belong to different blocks.
  const present = Object.fromEntries(
    asked.map(([block, { name }]) => [name, styleOf(storedOf(block), name) ?? ""]),
  );
  const properties = asked.map(([, property]) => property);
  const values = await inject(VlModalService).showTextProperties({
    title,
    properties,
    values: present,
  });
  // Closed without an answer, the dialog changes nothing.
  if (!values) return [];
  // The empty value of an option becomes null, meaning no declaration. Going from "none" to "" for
  // the border answers [block, "border", null].
  return asked
    .filter(([, { name }]) => values[name] !== present[name])
    .map(([block, { name }]) => [block, name, values[name] || null]);
}
