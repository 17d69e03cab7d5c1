import { onBeforeUnmount, onMounted, type Ref, ref } from "vue";
import { pixelsOfRem } from "@/base/screen/rem";

/**
 * How many columns an element has room for. Each has its width in rem, with the space to the next one.
 * None until it stands in the page: what is in them would be drawn twice.
 */
export function useFittingColumns(
  element: Readonly<Ref<HTMLElement | null>>,
  columnWidth: number,
): Ref<number> {
  const columns = ref(0);
  const fit = (width: number) => {
    columns.value = Math.max(1, Math.floor(width / pixelsOfRem() / columnWidth));
  };
  const resized = new ResizeObserver(([entry]) => {
    const { width } = entry!.contentRect;
    // A page that is kept out of sight has no width.
    if (width) fit(width);
  });
  onMounted(() => {
    fit(element.value!.clientWidth);
    resized.observe(element.value!);
  });
  onBeforeUnmount(() => resized.disconnect());
  return columns;
}
