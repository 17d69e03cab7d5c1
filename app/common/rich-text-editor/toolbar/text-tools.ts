/*
 * Makes the tools for writing: formats, lists, alignment, indents, fonts, and undo and redo. Most
 * are built by command, which runs one chain of editor commands on the selection, while menus come
 * from menuTool. Alignment and margins are kept in the stored style of paragraphs and headings, so
 * these tools read that style, change one declaration and hand it back through styleBlocks.
 */
import {
  mdiCodeTags,
  mdiFormatAlignCenter,
  mdiFormatAlignJustify,
  mdiFormatAlignLeft,
  mdiFormatAlignRight,
  mdiFormatBold,
  mdiFormatClear,
  mdiFormatFont,
  mdiFormatIndentDecrease,
  mdiFormatIndentIncrease,
  mdiFormatItalic,
  mdiFormatListBulleted,
  mdiFormatListCheckbox,
  mdiFormatListNumbered,
  mdiFormatQuoteClose,
  mdiFormatStrikethrough,
  mdiFormatSubscript,
  mdiFormatSuperscript,
  mdiFormatUnderline,
  mdiMinus,
  mdiRedo,
  mdiUndo,
} from "@quasar/extras/mdi-v7";
import type { ChainedCommands } from "@tiptap/core";
import { redoDepth, undoDepth } from "@tiptap/pm/history";
import type { RichText } from "../rich-text";
import { styleOf, withStyle } from "../text/stored-attributes";
import { blockAt, storedOf, textStyleAt } from "./at-cursor";
import { belowTitle, toggleQuote } from "./selected-blocks";
import { labelOf, menuTool, type Tool } from "./tool";

/** Does one thing with what is selected, which stays selected. */
const command = (
  name: string,
  icon: string,
  change: (chain: ChainedCommands) => ChainedCommands,
  mark?: string,
): Tool => ({
  label: labelOf(name),
  icon,
  isOn: mark ? ({ editor }) => editor.isActive(mark) : undefined,
  // The focus comes first, since a tap on the button may have taken it from the text.
  run: ({ editor }) => change(editor.chain().focus()).run(),
});

export const bold = () => command("bold", mdiFormatBold, (chain) => chain.toggleBold(), "bold");
export const italic = () =>
  command("italic", mdiFormatItalic, (chain) => chain.toggleItalic(), "italic");
export const underline = () =>
  command("underline", mdiFormatUnderline, (chain) => chain.toggleUnderline(), "underline");
/**
 * The editor calls this mark "strike", so the last argument differs from the name of the label.
 */
export const strikethrough = () =>
  command("strikethrough", mdiFormatStrikethrough, (chain) => chain.toggleStrike(), "strike");
export const superscript = () =>
  command("superscript", mdiFormatSuperscript, (chain) => chain.toggleSuperscript(), "superscript");
export const subscript = () =>
  command("subscript", mdiFormatSubscript, (chain) => chain.toggleSubscript(), "subscript");
/**
 * Needs no belowTitle here, as toggleQuote goes through it already.
 */
export const quote = () => command("quote", mdiFormatQuoteClose, toggleQuote, "blockquote");
/**
 * With everything selected, belowTitle first moves the selection off the title, which can be part
 * of no list. The other lists and the code block do the same.
 */
export const bullets = () =>
  command(
    "bullets",
    mdiFormatListBulleted,
    (chain) => belowTitle(chain).toggleBulletList(),
    "bulletList",
  );
export const numbers = () =>
  command(
    "numbers",
    mdiFormatListNumbered,
    (chain) => belowTitle(chain).toggleOrderedList(),
    "orderedList",
  );
export const todoList = () =>
  command(
    "todo_list",
    mdiFormatListCheckbox,
    (chain) => belowTitle(chain).toggleTaskList(),
    "taskList",
  );
export const codeBlock = () =>
  command("code", mdiCodeTags, (chain) => belowTitle(chain).toggleCodeBlock(), "codeBlock");
export const line = (): Tool => ({
  label: labelOf("line"),
  icon: mdiMinus,
  run: (text) => text.insertBlock("<hr>"),
});
/**
 * Two steps: the first takes the marks off the text, the second turns blocks such as headings and
 * lists into plain paragraphs.
 */
export const clearFormat = () =>
  command("clear_format", mdiFormatClear, (chain) => chain.unsetAllMarks().clearNodes());

export const undo = (): Tool => ({
  ...command("undo", mdiUndo, (chain) => chain.undo()),
  // Asks the history itself how many steps are left, so the button is off at zero.
  isOff: ({ editor }) => undoDepth(editor.state) === 0,
});
export const redo = (): Tool => ({
  ...command("redo", mdiRedo, (chain) => chain.redo()),
  isOff: ({ editor }) => redoDepth(editor.state) === 0,
});

/**
 * The blocks that carry alignment and margin. canAlign, alignment and indentBy must agree on them,
 * or a button would be on for blocks that it does not change.
 */
const BLOCKS = ["paragraph", "heading"];

/** The line beside a tick has no alignment. */
function canAlign({ editor }: RichText): boolean {
  const { doc, selection } = editor.state;
  let isFound = false;
  // The callback returns nothing, so the walk goes on into lists, quotes and tables down to their
  // paragraphs.
  doc.nodesBetween(selection.from, selection.to, ({ type }, _, parent, index) => {
    // Only the first child of a task item stands beside the tick. A second paragraph in the same
    // item can be aligned.
    const isBesideTick = parent?.type.name === "taskItem" && index === 0;
    isFound ||= BLOCKS.includes(type.name) && !isBesideTick;
  });
  return isFound;
}

export const alignment = (): Tool => {
  const tool = { label: labelOf("alignment"), icon: mdiFormatAlignLeft };
  return menuTool({ ...tool, isOff: (text) => !canAlign(text) }, (text) => {
    // The menu marks the alignment of this one block, while a choice goes to styleBlocks.
    const block = blockAt(text, ...BLOCKS);
    const choices = [
      { name: "align_left", icon: mdiFormatAlignLeft, value: null },
      { name: "align_center", icon: mdiFormatAlignCenter, value: "center" },
      { name: "align_right", icon: mdiFormatAlignRight, value: "right" },
      { name: "align_justify", icon: mdiFormatAlignJustify, value: "justify" },
    ];
    // Without a block or a declaration this ends up as null below, which marks the left alignment
    // as chosen.
    const present = block && styleOf(storedOf(block), "text-align");
    return choices.map(({ name, icon, value }) => ({
      text: labelOf(name),
      icon,
      isSelected: value === (present ?? null),
      onTap: () => text.styleBlocks(BLOCKS, (stored) => withStyle(stored, "text-align", value)),
    }));
  });
};

/**
 * Pixels of margin for each step.
 */
const INDENT = 40;

/** Lists indent by their levels, all else by a margin. */
function indentBy(text: RichText, steps: 1 | -1): void {
  const { editor } = text;
  // The type of the item found is passed on, because ordinary lists and task lists have different
  // items and the commands need the right one.
  const item = blockAt(text, "listItem", "taskItem")?.node.type;
  if (item) {
    const chain = editor.chain().focus();
    (steps > 0 ? chain.sinkListItem(item) : chain.liftListItem(item)).run();
    return;
  }
  text.styleBlocks(BLOCKS, (stored) => {
    // A missing margin counts as 0. One step in gives 40px and another 80px. One step out from
    // 40px gives 0, which is stored as null rather than as "0px".
    const margin = parseInt(styleOf(stored, "margin-left") ?? "0") + steps * INDENT;
    return withStyle(stored, "margin-left", margin > 0 ? `${margin}px` : null);
  });
  editor.commands.focus();
}

export const outdent = (): Tool => ({
  label: labelOf("outdent"),
  icon: mdiFormatIndentDecrease,
  run: (text) => indentBy(text, -1),
});
export const indent = (): Tool => ({
  label: labelOf("indent"),
  icon: mdiFormatIndentIncrease,
  run: (text) => indentBy(text, 1),
});

/** As texts of old have them, with what to take where one is missing. */
const FONTS = [
  "Arial, Helvetica, sans-serif",
  "Courier New, Courier, monospace",
  "Georgia, serif",
  "Lucida Sans Unicode, Lucida Grande, sans-serif",
  "Tahoma, Geneva, sans-serif",
  "Times New Roman, Times, serif",
  "Trebuchet MS, Helvetica, sans-serif",
  "Verdana, Geneva, sans-serif",
];

/**
 * Choices are compared as whole strings, so a text whose font is stored as "Arial" alone marks
 * none of them. The menu shows just the part before the first comma, such as "Courier New".
 */
export const font = (): Tool =>
  menuTool({ label: labelOf("font"), icon: mdiFormatFont }, (text) => {
    const present = textStyleAt(text, "font-family");
    const choice = (name: string, family: string | null) => ({
      text: name,
      isSelected: family === (present ?? null),
      onTap: () => text.styleText("font-family", family),
    });
    return [
      choice(labelOf("usual_font"), null),
      ...FONTS.map((family) => choice(family.split(",")[0]!, family)),
    ];
  });
