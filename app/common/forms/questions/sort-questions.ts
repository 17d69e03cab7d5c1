import type { FormFieldConfig } from "../form";

interface WithIndex {
  index: number;
}

const inOrder = <T extends WithIndex>(list: readonly T[]): T[] =>
  list.toSorted((one, other) => one.index - other.index);

/** The back end answers questions, choices, rows and columns in any order; the app shows them by their index. */
export function sortQuestions<R extends { items: FormFieldConfig[] }>(record: R): R {
  const items = inOrder(record.items ?? []).map((item) => {
    const { choices, rows, columns } = item;
    return {
      ...item,
      ...(choices && { choices: inOrder(choices) }),
      ...(rows && { rows: inOrder(rows) }),
      ...(columns && { columns: inOrder(columns) }),
    };
  });
  return { ...record, items };
}
