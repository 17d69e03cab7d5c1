import { Config } from "@/config";
import type { RichTextEditorProps } from "../rich-text-editor.controller";

/** Whether the person wants to send the text with this key. Phones have a button for that. */
export function isSentBy(
  event: KeyboardEvent,
  { disableEnter, enterInTitleSends, showToolbar }: RichTextEditorProps,
  isInTitle: boolean,
): boolean {
  if (!Config.IsBuildTargetBrowser || event.key !== "Enter" || event.isComposing) return false;
  if (event.shiftKey) return false;
  if (event.ctrlKey || event.metaKey) return Boolean(disableEnter || enterInTitleSends);
  return disableEnter ? !showToolbar : Boolean(enterInTitleSends && isInTitle);
}
