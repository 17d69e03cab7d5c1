/**
 * Reports a change at once, and those that follow when they pause or, while they go on, from time to time.
 */
export class PacedReport {
  private pausing?: ReturnType<typeof setTimeout>;
  private waiting?: ReturnType<typeof setTimeout>;
  private hasNews = false;

  constructor(
    private readonly report: () => void,
    private readonly pause = 500,
    private readonly longest = 3000,
  ) {}

  note(): void {
    const isFirst = this.pausing === undefined;
    clearTimeout(this.pausing);
    this.pausing = setTimeout(() => this.flush(), this.pause);
    if (isFirst) this.report();
    else {
      this.hasNews = true;
      this.waiting ??= setTimeout(() => this.tell(), this.longest);
    }
  }

  /** Tells now what there is to tell. */
  flush(): void {
    clearTimeout(this.pausing);
    this.pausing = undefined;
    this.tell();
  }

  /** Whoever would be told knows it, or it counts no more. */
  forget(): void {
    this.hasNews = false;
    this.flush();
  }

  private tell(): void {
    clearTimeout(this.waiting);
    this.waiting = undefined;
    if (!this.hasNews) return;
    this.hasNews = false;
    this.report();
  }
}
