import { type ShallowRef, shallowRef, watch } from "vue";
import { untilDrawn } from "@/base/utils/until-drawn";

/**
 * The entries of a list as they were drawn last. People read from above: who shows these further down, until the
 * next frame, answers a letter of a search sooner.
 */
export function useDrawnItems<T>(items: () => readonly T[]): Readonly<ShallowRef<readonly T[]>> {
  const drawn = shallowRef(items());
  watch(items, async () => {
    await untilDrawn();
    drawn.value = items();
  });
  return drawn;
}
