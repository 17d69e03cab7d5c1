import { computed, ref } from "vue";
import { Config } from "@/config";

/** The page that holds every row. */
export const ALL = Number.MAX_SAFE_INTEGER;

/** Up to which height of the window how many rows fit. */
const FITTING = [
  { below: 610, rows: 3 },
  { below: 690, rows: 4 },
  { below: 770, rows: 5 },
  { below: 940, rows: 6 },
  { below: 1080, rows: 8 },
];
const LENGTHS = [10, 25, 50, 100, ALL];

/** Leafs through so many rows. */
export function usePages(count: () => number) {
  const { height } = Config.ScreenDimensions;
  const fitting = FITTING.find(({ below }) => height < below)?.rows ?? 10;
  const lengths = [...new Set([fitting, ...LENGTHS])];
  const length = ref(fitting);

  /** The first row that is to be seen. It stays in sight when pages get longer. */
  const first = ref(0);
  const lastPage = computed(() => pageOf(Math.max(0, count() - 1)));
  const page = computed(() => Math.min(pageOf(first.value), lastPage.value));
  const start = computed(() => page.value * length.value);
  const end = computed(() => Math.min(start.value + length.value, count()));

  function pageOf(row: number): number {
    return Math.floor(row / length.value);
  }
  function turnTo(page: number): void {
    first.value = page * length.value;
  }

  return { lengths, length, page, lastPage, start, end, turnTo };
}
