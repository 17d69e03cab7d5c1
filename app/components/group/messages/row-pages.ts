import { isEqual } from "@/base/utils/is-equal";
import { PAGE } from "@/common/messages/group-messages";

interface RowPage<R> {
  number: number;
  rows: R[];
}

/**
 * The rows of a chat in pages that stay, whatever comes above or below: what is on a page is neither made nor
 * laid out again, also when the page itself takes another place. One on which nothing has changed is the same
 * object as before.
 */
export class RowPages {
  private readonly numbers = new Map<string, number>();
  private count = 0;
  private before: RowPage<object>[] = [];

  /** These will stand on one page, which has this number. */
  begin(keys: readonly string[]): number {
    const number = this.count++;
    for (const key of keys) this.numbers.set(key, number);
    return number;
  }

  split<R extends { key: string }>(rows: readonly R[]): RowPage<R>[] {
    const pages: RowPage<R>[] = [];
    const ended = new Set<number>();
    for (const row of rows) {
      const last = pages.at(-1);
      let number = this.numbers.get(row.key);
      // One that is new, or has come away from its page, goes with those before it.
      if (number === undefined || ended.has(number)) {
        number = last && last.rows.length < PAGE ? last.number : this.count++;
        this.numbers.set(row.key, number);
      }
      if (last?.number === number) last.rows.push(row);
      else {
        if (last) ended.add(last.number);
        pages.push({ number, rows: [row] });
      }
    }
    const kept = pages.map((page) => this.before.find((old) => isEqual(old, page)) ?? page);
    this.before = kept;
    return kept as RowPage<R>[];
  }
}
