import type { TableColumn } from "./table-column";

/** In rem. The other columns share what room is left, the more the longer their texts are. */
const WIDTHS = { sign: 3, picture: 3.5, action: 3.5 };
/** What a text needs: so much for each of its letters, and what parts it from the next one. */
const LETTER = 0.5;
const GAP = 1.5;
const LEAST = 7;
/** Numbers are short, but their title also has an arrow when it sorts. */
const NUMBER = { least: 5, most: 9, arrow: 1.25 };
/** Longer ones may take two lines. */
const ONE_LINE = 16;

/** The longest texts of the first rows speak for all. Very long ones get no more room than this. */
const ROWS = 100;
const LONG = 30;

/** How wide the columns of a table are: for its style grid, and all together in rem, at least. */
export function widthsOf<Row>(
  columns: readonly TableColumn<Row>[],
  rows: readonly Row[],
  room: number,
): { grid: string; least: number } {
  const widths = columns.map((column) => widthOf(column, rows));
  const least = widths.reduce((sum, one) => sum + one.least, 0);
  // Words break only where there is no room for them, and the name comes first.
  let rest = room - least;
  const nameFirst = widths.toSorted((a, b) => Number(b.isName) - Number(a.isName));
  for (const width of nameFirst) {
    const missing = Math.max(0, width.word - width.least);
    if (missing > rest) continue;
    rest -= missing;
    width.least += missing;
  }
  return {
    grid: widths
      .map(({ least, share }) => (share ? `minmax(${least}rem, ${share}fr)` : `${least}rem`))
      .join(" "),
    least,
  };
}

function widthOf<Row>(
  { kind, title, value, sortedBy, widest = "" }: TableColumn<Row>,
  rows: readonly Row[],
): { isName: boolean; least: number; word: number; share: number } {
  const fixed = (least: number) => ({ isName: false, least, word: 0, share: 0 });
  if (kind === "number") {
    const needed = GAP + NUMBER.arrow + LETTER * title.length;
    return fixed(Math.min(NUMBER.most, Math.max(NUMBER.least, needed)));
  }
  if (kind && kind !== "name") {
    return fixed(widest ? Math.max(WIDTHS[kind], GAP + LETTER * widest.length) : WIDTHS[kind]);
  }
  const texts = [title, ...rows.slice(0, ROWS).map((row) => String(value?.(row)))];
  const longest = longestOf(texts);
  // A date is read as one.
  const words = sortedBy ? texts : texts.flatMap((text) => text.split(/\s|(?<=-)/));
  return {
    isName: kind === "name",
    least: Math.max(LEAST, GAP + LETTER * Math.min(longest, ONE_LINE)),
    word: GAP + LETTER * longestOf(words),
    share: Math.min(longest, LONG),
  };
}

const longestOf = (texts: string[]) => Math.max(...texts.map(({ length }) => length));
