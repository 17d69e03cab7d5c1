import { onBeforeUnmount, onMounted, type Ref, ref } from "vue";
import { pixelsOfRem } from "@/base/screen/rem";

/** How many columns an element has room for. Each has its width in rem, with the space to the next one. */
export function useFittingColumns(
  element: Readonly<Ref<HTMLElement | null>>,
  columnWidth: number,
): Ref<number> {
  const columns = ref(1);
  const resized = new ResizeObserver(([entry]) => {
    // A page that is kept out of sight has no width.
    const { width } = entry!.contentRect;
    if (width) columns.value = Math.max(1, Math.floor(width / pixelsOfRem() / columnWidth));
  });
  onMounted(() => resized.observe(element.value!));
  onBeforeUnmount(() => resized.disconnect());
  return columns;
}
