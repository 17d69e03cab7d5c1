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
): { grid: string; least: number } {
  const widths = columns.map(({ kind, title, value }) => {
    if (kind === "number") {
      const needed = GAP + NUMBER.arrow + LETTER * title.length;
      return { least: Math.min(NUMBER.most, Math.max(NUMBER.least, needed)), share: 0 };
    }
    if (kind && kind !== "name") return { least: WIDTHS[kind], share: 0 };
    const texts = [title, ...rows.slice(0, ROWS).map((row) => String(value?.(row)))];
    const longest = Math.max(...texts.map(({ length }) => length));
    const least = Math.max(LEAST, GAP + LETTER * Math.min(longest, ONE_LINE));
    return { least, share: Math.min(longest, LONG) };
  });
  return {
    grid: widths
      .map(({ least, share }) => (share ? `minmax(${least}rem, ${share}fr)` : `${least}rem`))
      .join(" "),
    least: widths.reduce((sum, { least }) => sum + least, 0),
  };
}
