import {
  mdiCodeTags,
  mdiFormatAlignCenter,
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
import { t, type TextKey } from "@/base/language/texts";
import { inject } from "@/registry";
import { VlActionSheetService } from "@/ui/action-sheet/vl-action-sheet.service";
import type { RichText } from "../rich-text";
import { styleOf, withStyle } from "../text/stored-attributes";
import type { Tool } from "./tool";

const label = (name: string) => t(`rich-text-editor.tool.${name}` as TextKey);

/** Does one thing with what is selected, which stays selected. */
const command = (
  name: string,
  icon: string,
  change: (chain: ChainedCommands) => ChainedCommands,
  mark?: string,
): Tool => ({
  label: label(name),
  icon,
  isOn: mark ? ({ editor }) => editor.isActive(mark) : undefined,
  run: ({ editor }) => change(editor.chain().focus()).run(),
});

export const bold = () => command("bold", mdiFormatBold, (chain) => chain.toggleBold(), "bold");
export const italic = () =>
  command("italic", mdiFormatItalic, (chain) => chain.toggleItalic(), "italic");
export const underline = () =>
  command("underline", mdiFormatUnderline, (chain) => chain.toggleUnderline(), "underline");
export const strikethrough = () =>
  command("strikethrough", mdiFormatStrikethrough, (chain) => chain.toggleStrike(), "strike");
export const superscript = () =>
  command("superscript", mdiFormatSuperscript, (chain) => chain.toggleSuperscript(), "superscript");
export const subscript = () =>
  command("subscript", mdiFormatSubscript, (chain) => chain.toggleSubscript(), "subscript");
export const quote = () =>
  command("quote", mdiFormatQuoteClose, (chain) => chain.toggleBlockquote(), "blockquote");
export const bullets = () =>
  command("bullets", mdiFormatListBulleted, (chain) => chain.toggleBulletList(), "bulletList");
export const numbers = () =>
  command("numbers", mdiFormatListNumbered, (chain) => chain.toggleOrderedList(), "orderedList");
export const todoList = () =>
  command("todo_list", mdiFormatListCheckbox, (chain) => chain.toggleTaskList(), "taskList");
export const codeBlock = () =>
  command("code", mdiCodeTags, (chain) => chain.toggleCodeBlock(), "codeBlock");
export const line = () => command("line", mdiMinus, (chain) => chain.setHorizontalRule());
export const clearFormat = () =>
  command("clear_format", mdiFormatClear, (chain) => chain.unsetAllMarks().clearNodes());

export const undo = (): Tool => ({
  ...command("undo", mdiUndo, (chain) => chain.undo()),
  isOff: ({ editor }) => !editor.can().undo(),
});
export const redo = (): Tool => ({
  ...command("redo", mdiRedo, (chain) => chain.redo()),
  isOff: ({ editor }) => !editor.can().redo(),
});

const BLOCKS = ["paragraph", "heading"];

/** The next of three, since a text has no room for three buttons. */
export const alignment = (): Tool => ({
  label: label("alignment"),
  icon: mdiFormatAlignLeft,
  async run(text, event) {
    const choices = [
      { name: "align_left", icon: mdiFormatAlignLeft, value: null },
      { name: "align_center", icon: mdiFormatAlignCenter, value: "center" },
      { name: "align_right", icon: mdiFormatAlignRight, value: "right" },
    ];
    const buttons = choices.map(({ name, icon, value }) => ({
      text: label(name),
      icon,
      onTap: () => text.styleBlocks(BLOCKS, (stored) => withStyle(stored, "text-align", value)),
    }));
    await inject(VlActionSheetService).show({ buttons, position: "down" }, event);
    text.editor.commands.focus();
  },
});

const INDENT = 40;

/** Lists indent by their levels, all else by a margin. */
function indentBy(text: RichText, steps: 1 | -1): void {
  const { editor } = text;
  if (editor.isActive("listItem")) {
    const chain = editor.chain().focus();
    (steps > 0 ? chain.sinkListItem("listItem") : chain.liftListItem("listItem")).run();
    return;
  }
  text.styleBlocks(BLOCKS, (stored) => {
    const margin = parseInt(styleOf(stored, "margin-left") ?? "0") + steps * INDENT;
    return withStyle(stored, "margin-left", margin > 0 ? `${margin}px` : null);
  });
  editor.commands.focus();
}

export const outdent = (): Tool => ({
  label: label("outdent"),
  icon: mdiFormatIndentDecrease,
  run: (text) => indentBy(text, -1),
});
export const indent = (): Tool => ({
  label: label("indent"),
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

export const font = (): Tool => ({
  label: label("font"),
  icon: mdiFormatFont,
  async run(text, event) {
    const usual = {
      text: label("usual_font"),
      onTap: () => text.styleText("font-family", null),
    };
    const fonts = FONTS.map((family) => ({
      text: family.split(",")[0]!,
      onTap: () => text.styleText("font-family", family),
    }));
    await inject(VlActionSheetService).show(
      { buttons: [usual, ...fonts], position: "down" },
      event,
    );
    text.editor.commands.focus();
  },
});
