import dayjs from "dayjs";
import type { GalleryItem } from "@/common/groups/gallery-cache.service";
import { inject } from "@/registry";
import { VlDateFormatService } from "@/ui/date/vl-date-format.service";

interface Month {
  /** "2026-12". */
  key: string;
  name: string;
  /** Its pictures, in parts that are drawn when they come near the screen. */
  parts: GalleryItem[][];
}

/** Full rows, whether these have 3, 4 or 5 pictures. */
const PART = 60;

/** Pictures stand under the month in which they came, which names its year unless that is now. */
export function groupByMonth(pictures: readonly GalleryItem[]): Month[] {
  const months: Month[] = [];
  for (const picture of pictures) {
    const time = dayjs(picture.uploadAt);
    const key = time.format("YYYY-MM");
    if (months.at(-1)?.key !== key) {
      const name = inject(VlDateFormatService).formatMonth(time);
      months.push({ key, name, parts: [[]] });
    }
    const { parts } = months.at(-1)!;
    if (parts.at(-1)!.length === PART) parts.push([]);
    parts.at(-1)!.push(picture);
  }
  return months;
}
