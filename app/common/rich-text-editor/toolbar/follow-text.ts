import { onUnmounted, type ShallowRef, shallowRef, triggerRef } from "vue";
import type { RichText } from "../rich-text";

/** The editor is no live object: it says when something is new. */
export function followText(text: RichText): Readonly<ShallowRef<RichText>> {
  const current = shallowRef(text);
  const tell = () => triggerRef(current);
  text.editor.on("transaction", tell);
  onUnmounted(() => text.editor.off("transaction", tell));
  return current;
}
