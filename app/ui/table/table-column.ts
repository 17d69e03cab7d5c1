/**
 * The name says which row it is. A sign marks a row: it sorts, but nobody searches for it or wants it in
 * a file. A picture and an action have no value.
 */
type ColumnKind = "name" | "number" | "sign" | "picture" | "action";

/** What a table shows of each of its rows, from left to right. */
export interface TableColumn<Row> {
  /** Names the slot that draws its cells, and its place in an order. */
  id: string;
  title: string;
  /** In words, where the title is a sign. */
  description?: string;
  kind?: ColumnKind;
  /** What is sorted, searched, exported and, without a slot, shown. */
  value?: (row: Row) => string | number;
  /** What sorts the column where its text would not, such as the time behind a date. */
  sortedBy?: (row: Row) => number;
  /** Of a sign that is a word: the widest one. */
  widest?: string;
  /** Whether people choose from what the column holds, or type what they look for. */
  filter?: "list" | "text";
}

type ColumnWithValue<Row> = TableColumn<Row> & Required<Pick<TableColumn<Row>, "value">>;

/** The columns that hold something to read. */
export function readableColumns<Row>(columns: readonly TableColumn<Row>[]): ColumnWithValue<Row>[] {
  return columns.filter(
    (column): column is ColumnWithValue<Row> => Boolean(column.value) && column.kind !== "sign",
  );
}
