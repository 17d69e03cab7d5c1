import type { TableColumn } from "./table-column";

/** In rem. The other columns share what room is left, the more the longer their texts are. */
const WIDTHS = { sign: 3, picture: 3.5, action: 3.5, number: 7.5 };
/** What a text needs. */
const LEAST = 7;

/** The longest texts of the first rows speak for all. Very long ones may as well take two lines. */
const ROWS = 100;
const LONG = 30;

/** The columns of a style grid. */
export function gridColumnsOf<Row>(
  columns: readonly TableColumn<Row>[],
  rows: readonly Row[],
): string {
  const widths = columns.map(({ kind, title, value }) => {
    if (kind && kind !== "name") return `${WIDTHS[kind]}rem`;
    const texts = [title, ...rows.slice(0, ROWS).map((row) => String(value?.(row)))];
    const longest = Math.max(...texts.map(({ length }) => length));
    return `minmax(${LEAST}rem, ${Math.min(longest, LONG)}fr)`;
  });
  return widths.join(" ");
}

/** In rem. A narrower table has no room for its columns beside each other. */
export function leastWidthOf<Row>(columns: readonly TableColumn<Row>[]): number {
  const widths = columns.map(({ kind }) => (kind && kind !== "name" ? WIDTHS[kind] : LEAST));
  return widths.reduce((sum, width) => sum + width, 0);
}
