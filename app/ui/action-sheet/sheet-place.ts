import { onBeforeUnmount, onMounted, ref, type ShallowRef } from "vue";
import { VlScreenDimensionsService } from "@/base/screen/vl-screen-dimensions.service";
import { inject } from "@/registry";
import { placeSheet, type SheetPosition } from "./place-sheet";

/**
 * Keeps a sheet beside its control: the style that puts it there. Small screens take no notice of it,
 * for there the sheet lies at the lower edge.
 */
export function useSheetPlace(
  panel: Readonly<ShallowRef<HTMLElement | null>>,
  control?: Element,
  position?: SheetPosition,
) {
  const screen = inject(VlScreenDimensionsService);
  const place = ref({});
  const growth = new ResizeObserver(update);
  onMounted(() => {
    update();
    growth.observe(panel.value!);
    addEventListener("resize", update);
  });
  onBeforeUnmount(() => {
    growth.disconnect();
    removeEventListener("resize", update);
  });
  return place;

  function update(): void {
    if (!panel.value) return;
    const { offsetWidth: width, offsetHeight: height } = panel.value;
    const room = {
      left: 0,
      right: innerWidth,
      top: screen.calculateSafeAreaInsetTopValue(),
      bottom: innerHeight - screen.calculateSafeAreaInsetBottomValue(),
    };
    const box = control?.getBoundingClientRect();
    const { left, top } = placeSheet({ width, height }, room, box, position);
    place.value = { "--left": `${left}px`, "--top": `${top}px` };
  }
}
