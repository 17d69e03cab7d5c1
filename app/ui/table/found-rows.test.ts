/*
 * Runs the sorting, searching and filtering of a table on four people, without drawing one. The
 * tests set the refs that the composable hands out and read its computed results, which follow at
 * once. Found rows are compared as a string of ages in their order, where two people share 41.
 */
import { afterEach, beforeEach, expect, test } from "vitest";
import { type EffectScope, effectScope, shallowRef } from "vue";
import { type SortedBy, useFoundRows } from "./found-rows";
import type { TableColumn } from "./table-column";

interface Person {
  name: string;
  site: string;
  age: number;
  mark: string;
  steps: number | "";
}
const PEOPLE: Person[] = [
  { name: "Müller, Anna", site: "Berlin (Mitte)", age: 9, mark: "!", steps: 90 },
  { name: "Łukasz", site: "Berlin", age: 41, mark: "", steps: "" },
  { name: "Zoë", site: "", age: 10, mark: "", steps: 1200 },
  { name: "Mueller, Ben", site: "Rom", age: 41, mark: "!", steps: "" },
];
const COLUMNS: TableColumn<Person>[] = [
  { id: "name", title: "Name", kind: "name", filter: "text", value: ({ name }) => name },
  { id: "site", title: "Site", filter: "list", value: ({ site }) => site },
  { id: "age", title: "Age", kind: "number", filter: "list", value: ({ age }) => age },
  { id: "steps", title: "Steps", kind: "number", value: ({ steps }) => steps },
  { id: "mark", title: "!", kind: "sign", value: ({ mark }) => mark },
  {
    id: "since",
    title: "Since",
    // As texts these would begin with 10 o’clock; sortedBy puts 9 before 10 and 41, which reads 5
    // o’clock.
    value: ({ age }) => `${age % 12 || 12} o’clock`,
    sortedBy: ({ age }) => age,
  },
];

let scope: EffectScope;
// The composable sets up a watcher and a cleanup, so it gets a scope; stopping that also ends its
// preparing in idle time.
beforeEach(() => {
  scope = effectScope();
});
afterEach(() => scope.stop());

function useTable() {
  const people = shallowRef(PEOPLE);
  const table = scope.run(() =>
    useFoundRows(
      () => people.value,
      () => COLUMNS,
      [],
    ),
  )!;
  const ages = () => table.found.value.map(({ age }) => age).join(" ");
  return { people, ages, ...table };
}

interface Case {
  order?: SortedBy[];
  search?: string;
  filters?: Record<string, string>;
  ages: string;
}

// With age descending, then site, the ranks give the four rows 10, 1, 4 and 3. Times four plus
// their place that is 40, 5, 18 and 15, so they come as 41 41 10 9. An empty number of steps sorts
// as 0. A list filter wants the whole value, a search only a part.
test.each<Case>([
  { order: [], ages: "9 41 10 41" },
  { order: [{ column: "name" }], ages: "41 41 9 10" },
  { order: [{ column: "age" }], ages: "9 10 41 41" },
  { order: [{ column: "age", isDescending: true }, { column: "site" }], ages: "41 41 10 9" },
  { order: [{ column: "since" }], ages: "9 10 41 41" },
  { search: "anna mull", ages: "9" },
  { search: "BERLIN 41", ages: "41" },
  { search: "!", ages: "" },
  { search: "1,200", ages: "10" },
  { search: "1200", ages: "10" },
  { order: [{ column: "steps" }], ages: "41 41 9 10" },
  { filters: { name: "zoe" }, ages: "10" },
  { filters: { name: "." }, ages: "" },
  { filters: { site: "Berlin" }, ages: "41" },
  { filters: { site: "Berlin (Mitte)" }, ages: "9" },
])("$order $search $filters finds $ages", ({ order, search, filters, ages }) => {
  const table = useTable();
  // What a case leaves out keeps its first value, which neither sorts nor narrows.
  if (order) table.order.value = order;
  if (search) table.search.value = search;
  if (filters) table.filters.value = filters;
  expect(table.ages()).toBe(ages);
});

test("a list offers what is found; the only one that narrows the rows keeps all it has", () => {
  const { filters, choicesOf } = useTable();
  const choices = () => [choicesOf("site"), choicesOf("age")];
  expect(choices()).toEqual([
    ["Berlin", "Berlin (Mitte)", "Rom"],
    ["9", "10", "41"],
  ]);
  filters.value = { site: "Berlin" };
  expect(choices()).toEqual([["Berlin", "Berlin (Mitte)", "Rom"], ["41"]]);
  // Two lists narrow now, so each offers only what the found rows hold.
  filters.value = { site: "Berlin", age: "41" };
  expect(choices()).toEqual([["Berlin"], ["41"]]);
  // The name is a text filter and doesn't count as a narrowing list: site offers all, though no
  // row is found.
  filters.value = { site: "Berlin", name: "nobody" };
  expect(choices()).toEqual([["Berlin", "Berlin (Mitte)", "Rom"], []]);
});

test("new rows are sorted and narrowed as the old ones were", () => {
  const { people, order, search, ages } = useTable();
  order.value = [{ column: "age" }];
  search.value = "rom";
  expect(ages()).toBe("41");
  // A shallowRef notices a new array, not a push into the old one.
  people.value = [...PEOPLE, { name: "New", site: "Rom", age: 7, mark: "", steps: 5 }];
  expect(ages()).toBe("7 41");
});
