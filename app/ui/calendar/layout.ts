import { addDays, type CalendarItem, daysBetween, lastDay, touches } from "./days";

interface Bar {
  item: CalendarItem;
  /** From 0 within the row. */
  column: number;
  length: number;
  lane: number;
  startsBefore: boolean;
  endsAfter: boolean;
}

interface RowLayout {
  bars: Bar[];
  /** How many items of each day found no room. */
  hidden: number[];
}

/** Puts the items of a row of days into lanes, the long ones on top, and counts what has no room. */
export function layOutRow(
  items: readonly CalendarItem[],
  start: Date,
  days: number,
  lanes: number,
): RowLayout {
  const end = addDays(start, days);
  const bars = items
    .filter((item) => touches(item, start, end))
    .map((item) => {
      const column = Math.max(0, daysBetween(start, item.start));
      const last = Math.min(days - 1, daysBetween(start, lastDay(item)));
      const length = last - column + 1;
      return {
        item,
        column,
        length,
        lane: 0,
        startsBefore: item.start < start,
        endsAfter: item.end > end,
      };
    })
    .sort(
      (a, b) =>
        b.length - a.length ||
        Number(b.item.allDay) - Number(a.item.allDay) ||
        a.item.start.getTime() - b.item.start.getTime(),
    );

  const counts = new Array<number>(days).fill(0);
  for (const { column, length } of bars) {
    for (let day = column; day < column + length; day++) counts[day]!++;
  }
  // A day with too many items gives its last lane to the words that say so.
  const free = counts.map((count) =>
    Array.from({ length: count > lanes ? lanes - 1 : lanes }, () => true),
  );
  const hidden = new Array<number>(days).fill(0);
  const shown = bars.filter((bar) => {
    const columns = free.slice(bar.column, bar.column + bar.length);
    bar.lane = columns[0]!.findIndex((_, lane) => columns.every((column) => column[lane]));
    for (const [index, column] of columns.entries()) {
      if (bar.lane >= 0) column[bar.lane] = false;
      else hidden[bar.column + index]!++;
    }
    return bar.lane >= 0;
  });
  return { bars: shown, hidden };
}

interface Block {
  item: CalendarItem;
  /** Shares of the day's height and width, from 0 to 1. */
  top: number;
  height: number;
  left: number;
  width: number;
}

/** Items of one day that overlap stand side by side. */
export function layOutDay(items: readonly CalendarItem[], day: Date): Block[] {
  const end = addDays(day, 1);
  const share = (date: Date) => {
    if (date <= day) return 0;
    return date >= end ? 1 : (date.getHours() * 60 + date.getMinutes()) / 1440;
  };
  const blocks = items
    .filter((item) => touches(item, day, end))
    .map((item) => {
      const top = Math.min(share(item.start), 1 - 1 / 48);
      return { item, top, height: Math.max(share(item.end) - top, 1 / 48), left: 0, width: 1 };
    })
    .sort((a, b) => a.top - b.top || b.height - a.height);

  let group: Block[] = [];
  let columnEnds: number[] = [];
  const close = () => {
    for (const block of group) {
      block.width = 1 / columnEnds.length;
      block.left *= block.width;
    }
    [group, columnEnds] = [[], []];
  };
  for (const block of blocks) {
    if (columnEnds.every((columnEnd) => columnEnd <= block.top)) close();
    const free = columnEnds.findIndex((columnEnd) => columnEnd <= block.top);
    block.left = free < 0 ? columnEnds.length : free;
    columnEnds[block.left] = block.top + block.height;
    group.push(block);
  }
  close();
  return blocks;
}
