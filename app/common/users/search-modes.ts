import { nextTick, useTemplateRef } from "vue";

/**
 * The two ways to look for people on a screen. Its `modeButton` leads from one to the other and keeps the
 * focus; below the criteria of a search, its `results` come into sight.
 */
export function useSearchModes(toggle: () => void, search: () => Promise<unknown>) {
  const modeButton = useTemplateRef<HTMLButtonElement>("modeButton");
  const results = useTemplateRef<HTMLElement>("results");
  return {
    async toggleMode(): Promise<void> {
      toggle();
      await nextTick();
      modeButton.value?.focus();
    },
    async searchAndShow(): Promise<void> {
      await search();
      results.value?.scrollIntoView({ behavior: "smooth" });
    },
  };
}
