import { onUnmounted, type ShallowRef, shallowRef, triggerRef } from "vue";
import type { RichText } from "../rich-text";

/** The editor is no live object: it says when something is new. A typed letter is drawn before all that follows it. */
export function followText(text: RichText): Readonly<ShallowRef<RichText>> {
  const current = shallowRef(text);
  let telling = 0;
  const tell = () => {
    telling ||= requestAnimationFrame(() =>
      setTimeout(() => {
        telling = 0;
        triggerRef(current);
      }),
    );
  };
  text.editor.on("transaction", tell);
  onUnmounted(() => text.editor.off("transaction", tell));
  return current;
}
