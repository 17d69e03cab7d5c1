import { onBeforeUnmount, type Ref, ref, watch } from "vue";

/**
 * How many entries of a list are to be drawn by now: the first ones at once and, as soon as those are to
 * be seen, of the others one every second frame. So a page that arrives while somebody scrolls does not
 * stop them.
 */
export function useDrawnCount(total: () => number, atOnce: number): Readonly<Ref<number>> {
  const count = ref(atOnce);
  let frame = 0;
  const begin = () => (frame = requestAnimationFrame(draw));
  const draw = () => {
    const isMissing = count.value < total();
    if (isMissing) count.value++;
    frame = isMissing ? requestAnimationFrame(begin) : 0;
  };
  watch(total, () => (frame ||= requestAnimationFrame(begin)), { immediate: true });
  onBeforeUnmount(() => cancelAnimationFrame(frame));
  return count;
}
