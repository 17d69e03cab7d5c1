import { type ShallowRef, watch } from "vue";

/**
 * For dialogs that ask for one thing after the other: when what had the focus goes, the first input of
 * the next stage gets it. Without that, whoever uses the keyboard would be lost.
 */
export function useFocusOfStage(
  content: Readonly<ShallowRef<HTMLElement | null>>,
  stage: () => unknown,
): void {
  watch(
    stage,
    () => {
      if (content.value?.contains(document.activeElement)) return;
      content.value?.querySelector("input")?.focus();
    },
    { flush: "post" },
  );
}
