import { watch } from "vue";
import { derived, Live } from "@/live";

/** An order that changes under the finger would make it miss: it does so once in five seconds at most. */
const PERIOD = 5000;
const DELAY = 500;

/** A list in an order that changes by itself, such as that of the newest messages. */
export class CalmOrder<T> extends Live {
  entries: readonly T[];
  private readonly ordered: readonly T[];
  private timer?: ReturnType<typeof setTimeout>;
  private nextPeriod = 0;

  constructor(
    inOrder: () => T[],
    private readonly idOf: (entry: T) => string,
  ) {
    super();
    this.ordered = derived(inOrder);
    this.entries = this.ordered;
  }

  /** Takes the present order, and follows it until the answered function is called. */
  follow(): () => void {
    this.entries = this.ordered;
    const stop = watch(
      () => this.ordered.map(this.idOf).join(),
      () => this.orderSoon(),
    );
    return () => {
      stop();
      clearTimeout(this.timer);
      this.timer = undefined;
    };
  }

  private orderSoon(): void {
    // What was still loading, or is gone, is not waited for.
    if (this.ordered.length !== this.entries.length) {
      this.entries = this.ordered;
      return;
    }
    if (this.timer) return;
    const start = Math.max(Date.now(), this.nextPeriod);
    this.nextPeriod = start + PERIOD;
    this.timer = setTimeout(
      () => {
        this.timer = undefined;
        this.entries = this.ordered;
      },
      start - Date.now() + DELAY,
    );
  }
}
