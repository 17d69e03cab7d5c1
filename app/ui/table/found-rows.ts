import { computed, type ComputedRef, onScopeDispose, ref, shallowRef, watch } from "vue";
import { dateLanguage } from "@/base/language/date-locales";
import { writeNumber } from "@/base/language/numbers";
import { makeSearchable } from "@/base/utils/make-searchable";
import { untilIdle } from "@/base/utils/until-idle";
import { readableColumns, type TableColumn } from "./table-column";

export interface SortedBy {
  column: string;
  isDescending?: boolean;
}

/** What the rows hold in one column, by their places. */
interface Content {
  values: (string | number)[];
  /** As they are compared. */
  keys: (string | number)[];
  /** As they are searched: a number as people read it, and as they may type it. */
  texts: string[];
}

/** Which rows of a table pass its filters, in which order, and what the filters offer. */
export function useFoundRows<Row>(
  rows: () => readonly Row[],
  columns: () => readonly TableColumn<Row>[],
  firstOrder: readonly SortedBy[],
) {
  const order = shallowRef(firstOrder);
  const search = ref("");
  /** What is looked for in single columns, by their ids. */
  const filters = ref<Record<string, string>>({});

  const contentOf = ofEachColumn((id): Content => {
    const column = columns().find((column) => column.id === id);
    const values = rows().map((row) => column?.value?.(row) ?? "");
    const keys = values.map((value) => (typeof value === "string" ? makeSearchable(value) : value));
    const texts = keys.map((key) => (typeof key === "number" ? `${writeNumber(key)} ${key}` : key));
    return { values, keys, texts };
  });

  /** For each row, how many different keys of the column come before its own. */
  const ranksOf = ofEachColumn((id) => {
    const sortedBy = columns().find((column) => column.id === id)?.sortedBy;
    const keys = sortedBy ? rows().map(sortedBy) : contentOf(id).keys;
    const isNumber = keys.every((key) => typeof key === "number" || key === "");
    const sorted = [...new Set(keys)].sort(isNumber ? (a, b) => Number(a) - Number(b) : undefined);
    const ranks = new Map(sorted.map((key, rank) => [key, rank]));
    return { ranks: keys.map((key) => ranks.get(key)!), count: sorted.length };
  });

  /**
   * The places of all rows, in order. Every row gets one number that says where it belongs, with its own
   * place as the last digits: browsers sort numbers many times faster than they ask a function.
   */
  const sorted = computed(() => {
    const count = rows().length;
    const numbers = new Float64Array(count);
    for (const { column, isDescending } of order.value) {
      const { ranks, count } = ranksOf(column);
      ranks.forEach((rank, place) => {
        numbers[place] = numbers[place]! * count + (isDescending ? count - 1 - rank : rank);
      });
    }
    return numbers
      .map((number, place) => number * count + place)
      .sort()
      .map((n) => n % count);
  });

  const passes = computed(() => {
    const read = readableColumns(columns());
    const tests = wordsOf(search.value).map((word) => {
      const searched = read.map(({ id }) => contentOf(id).texts);
      return (place: number) => searched.some((texts) => texts[place]!.includes(word));
    });
    for (const { id, filter } of read) {
      const wanted = filters.value[id];
      if (!wanted) continue;
      const { values, texts } = contentOf(id);
      const words = wordsOf(wanted);
      tests.push(
        filter === "list"
          ? (place) => String(values[place]) === wanted
          : (place) => words.every((word) => texts[place]!.includes(word)),
      );
    }
    return rows().map((_, place) => tests.every((test) => test(place)));
  });

  const found = computed(() => {
    const all = rows();
    const found: Row[] = [];
    for (const place of sorted.value) if (passes.value[place]) found.push(all[place]!);
    return found;
  });

  /**
   * What can be chosen in a column: what it holds in the rows that are found. The only list that
   * narrows them offers all that its column holds, so that one can change from one value to another.
   */
  const choicesOf = ofEachColumn((id) => {
    const narrowing = columns().filter(({ id, filter }) => filter === "list" && filters.value[id]);
    const offersAll = narrowing.length === 1 && narrowing[0]!.id === id;
    const { values } = contentOf(id);
    const offered = values.filter((_, place) => offersAll || passes.value[place]).map(String);
    const choices = new Set([...offered, filters.value[id] ?? ""]);
    const { compare } = new Intl.Collator(dateLanguage.value, { numeric: true });
    return [...choices].filter(Boolean).sort(compare);
  });

  /** What a first sorting would have to wait for is there before, one column after the other. */
  async function prepare(): Promise<void> {
    for (const { id, value } of columns()) {
      if (isGone) return;
      if (!value) continue;
      await untilIdle();
      ranksOf(id);
    }
  }
  let isGone = false;
  onScopeDispose(() => (isGone = true));
  watch(rows, prepare, { immediate: true });

  return { order, search, filters, found, choicesOf };
}

/** Works something out for a column when it is first asked for, and again when that has changed. */
function ofEachColumn<T>(work: (id: string) => T): (id: string) => T {
  const known = new Map<string, ComputedRef<T>>();
  return (id) => {
    const answer = known.get(id) ?? computed(() => work(id));
    known.set(id, answer);
    return answer.value;
  };
}

function wordsOf(text: string): string[] {
  return makeSearchable(text).split(/\s+/).filter(Boolean);
}
