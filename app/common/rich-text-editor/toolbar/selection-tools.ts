/*
 * Builds the tools that show up for the table or picture at the cursor. Both lists are made once,
 * and the function that selectionTools answers picks between them for each state of the editor.
 * The table tools run editor commands, while the picture tools mostly read and rewrite the stored
 * style and classes of the picture.
 */
import {
  mdiArrowExpandHorizontal,
  mdiClosedCaptionOutline,
  mdiFormatFloatCenter,
  mdiFormatFloatLeft,
  mdiFormatFloatRight,
  mdiSizeM,
  mdiSizeS,
  mdiTableColumnPlusAfter,
  mdiTableColumnRemove,
  mdiTableMergeCells,
  mdiTableRemove,
  mdiTableRowPlusAfter,
  mdiTableRowRemove,
  mdiTableSplitCell,
  mdiTrashCanOutline,
} from "@quasar/extras/mdi-v7";
import type { ChainedCommands } from "@tiptap/core";
import { t, type TextKey } from "@/base/language/texts";
import type { RichText } from "../rich-text";
import { type StoredAttributes, styleOf, withClass, withStyle } from "../text/stored-attributes";
import { link } from "./inserts";
import type { Tool } from "./tool";

const label = (name: string) => t(`rich-text-editor.tool.${name}` as TextKey);

const tableTool = (
  name: string,
  icon: string,
  change: (chain: ChainedCommands) => ChainedCommands,
): Tool => ({
  label: label(name),
  icon,
  // Tries the very change that run makes, without applying it, so the button is off exactly where
  // the commands would fail.
  isOff: ({ editor }) => !change(editor.can().chain()).run(),
  run: ({ editor }) => change(editor.chain().focus()).run(),
});

const tableTools = (): Tool[] => [
  tableTool("row_add", mdiTableRowPlusAfter, (chain) => chain.addRowAfter()),
  tableTool("row_remove", mdiTableRowRemove, (chain) => chain.deleteRow()),
  tableTool("column_add", mdiTableColumnPlusAfter, (chain) => chain.addColumnAfter()),
  tableTool("column_remove", mdiTableColumnRemove, (chain) => chain.deleteColumn()),
  tableTool("cells_merge", mdiTableMergeCells, (chain) => chain.mergeCells()),
  tableTool("cell_split", mdiTableSplitCell, (chain) => chain.splitCell()),
  tableTool("table_remove", mdiTableRemove, (chain) => chain.deleteTable()),
];

/**
 * The order counts: where both are active, storedOfPicture reads the figure and not the image.
 */
const PICTURES = ["figure", "image"];

/** The selected picture: it stands for itself in a figure, or in a line of text. */
function storedOfPicture({ editor }: RichText): StoredAttributes | null {
  const name = PICTURES.find((picture) => editor.isActive(picture));
  return name ? (editor.getAttributes(name).stored as StoredAttributes | null) : null;
}

/**
 * A value of "25%" goes into the style together with the class image_resized. Null stands for the
 * full width and asks for neither, so the style and the class have to change together.
 */
const width = (name: string, icon: string, value: string | null): Tool => ({
  label: label(name),
  icon,
  // A picture without a width gives null here, which lights up the button for the full width.
  isOn: (text) => (styleOf(storedOfPicture(text), "width") ?? null) === value,
  run: (text) =>
    text.styleBlocks(PICTURES, (stored) =>
      withClass(
        withStyle(stored, "width", value),
        /^image_resized$/,
        value ? "image_resized" : undefined,
      ),
    ),
});

/**
 * Matches whole class names, also places that no button here sets. A picture with
 * image-style-align-right therefore lights up none of the three buttons, instead of passing for
 * one without a place.
 */
const PLACES = /^image-style-(side|align-left|align-right|block-align-left|block-align-right)$/;

const place = (name: string, icon: string, style?: string): Tool => ({
  label: label(name),
  icon,
  isOn: (text) => {
    const classes = storedOfPicture(text)?.class?.split(" ") ?? [];
    // Without a style, the tool stands for having no place at all, so it is on only if none of the
    // classes is one.
    return style ? classes.includes(style) : !classes.some((one) => PLACES.test(one));
  },
  run: (text) => text.styleBlocks(PICTURES, (stored) => withClass(stored, PLACES, style)),
});

const caption = (): Tool => ({
  label: label("caption"),
  icon: mdiClosedCaptionOutline,
  // A picture in a line of text is an image without a figure, so it gets no caption.
  isOff: ({ editor }) => !editor.isActive("figure"),
  run: (text) => text.toggleCaption(),
});

const pictureTools = (): Tool[] => [
  place("picture_left", mdiFormatFloatLeft, "image-style-align-left"),
  place("picture_block", mdiFormatFloatCenter),
  place("picture_right", mdiFormatFloatRight, "image-style-side"),
  width("width_quarter", mdiSizeS, "25%"),
  width("width_half", mdiSizeM, "50%"),
  width("width_full", mdiArrowExpandHorizontal, null),
  caption(),
  link(),
  {
    label: t("common.button.delete"),
    icon: mdiTrashCanOutline,
    run: ({ editor }) => editor.chain().focus().deleteSelection().run(),
  },
];

/** What can be done with the table or picture that the cursor is in. */
export function selectionTools(): (text: RichText) => Tool[] {
  // Made once and handed out again on each call, so the labels keep the language that held when
  // selectionTools ran.
  const forTables = tableTools();
  const forPictures = pictureTools();
  return ({ editor }) => {
    // Tables go first: with the cursor on a picture inside a table, the table tools win.
    if (editor.isActive("table")) return forTables;
    return PICTURES.some((picture) => editor.isActive(picture)) ? forPictures : [];
  };
}
