import { t, type TextKey } from "@/base/language/texts";
import { inject } from "@/registry";
import type { SheetButton } from "@/ui/action-sheet/open-sheet";
import { VlActionSheetService } from "@/ui/action-sheet/vl-action-sheet.service";
import type { RichText } from "../rich-text";

/** Something that a button of the toolbar does. */
export interface Tool {
  /** Names it for everybody, and for those who only hear it. */
  label: string;
  icon?: string;
  /** In the place of an icon, what is chosen now. */
  text?(text: RichText): string;
  /** Of what is on or off. */
  isOn?(text: RichText): boolean;
  isOff?(text: RichText): boolean;
  /** What the tool opens before anything is done. */
  opens?: "menu" | "dialog";
  run(text: RichText, event: Event): unknown;
}

export const labelOf = (name: string) => t(`rich-text-editor.tool.${name}` as TextKey);

/** A tool that lets people choose from what there is. */
export const menuTool = (
  tool: Omit<Tool, "run" | "opens">,
  buttonsFor: (text: RichText) => SheetButton[],
): Tool => ({
  ...tool,
  opens: "menu",
  async run(text, event) {
    const buttons = buttonsFor(text);
    await inject(VlActionSheetService).show({ buttons, position: "down" }, event);
    text.editor.commands.focus();
  },
});
