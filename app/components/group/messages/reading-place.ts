const AT_END = 3;
const RESTED_AFTER = 100;

/** Keeps what the reader looks at where it stands, whatever changes its size above or below. */
export class ReadingPlace {
  isAtEnd = true;
  /** Off while newer messages are missing below: that end is no place to stay at. */
  isEndNewest = true;
  /** Rows in view with their tops, the middle one first; the others, and pages, stand in for one that is gone. */
  private held: { row: Element; top: number }[] = [];
  private scrollTop = 0;
  private height = 0;
  private room = 0;
  private scrolledAt = 0;
  private readonly pages: HTMLCollectionOf<Element>;
  // Its calls come after layout and before the frame is painted: no jump is ever seen.
  private readonly sizes = new ResizeObserver(() => this.isAsRemembered || this.hold());

  constructor(
    private readonly scroller: HTMLElement,
    content: HTMLElement,
    pageClass: string,
    private readonly rowClass: string,
    private readonly changed: () => void,
  ) {
    this.pages = content.getElementsByClassName(pageClass);
    this.sizes.observe(scroller);
    this.sizes.observe(content);
    scroller.addEventListener("scroll", () => this.scrolled(), { passive: true });
  }

  get toStart(): number {
    return this.scroller.scrollTop;
  }

  get toEnd(): number {
    const { scrollTop, scrollHeight, clientHeight } = this.scroller;
    return scrollHeight - clientHeight - scrollTop;
  }

  get middleRow(): HTMLElement | undefined {
    return this.held[0]?.row as HTMLElement | undefined;
  }

  goToEnd(): void {
    this.scroller.scrollTop = this.scroller.scrollHeight;
    this.remember();
  }

  /** Puts an element that far below the upper edge. */
  goTo(element: Element, top: number): void {
    this.scroller.scrollTop += this.topOf(element) - top;
    this.remember();
  }

  /** Undoes what a change of layout has moved. */
  hold(): void {
    if (this.isOutOfSight) return;
    if (this.isAtEnd && this.isEndNewest) this.goToEnd();
    else this.undo(0);
  }

  /** Resolves when the reader isn't scrolling: WebKit cuts a scroll short when it's corrected. */
  async rest(): Promise<void> {
    while (performance.now() - this.scrolledAt < RESTED_AFTER)
      await new Promise((resolve) => setTimeout(resolve, RESTED_AFTER / 2));
  }

  end(): void {
    this.sizes.disconnect();
  }

  /** A page that is kept for later has no height, and forgets how far it was scrolled. */
  private get isOutOfSight(): boolean {
    return this.scroller.clientHeight === 0;
  }

  /** Whoever has changed the page may have held the place already. */
  private get isAsRemembered(): boolean {
    const { scrollTop, scrollHeight, clientHeight } = this.scroller;
    return (
      scrollTop === this.scrollTop && scrollHeight === this.height && clientHeight === this.room
    );
  }

  private scrolled(): void {
    if (this.isOutOfSight) return;
    const distance = this.scroller.scrollTop - this.scrollTop;
    if (!distance) return;
    this.scrolledAt = performance.now();
    const isHeld = this.isAtEnd && this.isEndNewest;
    // The browser itself has scrolled, for the page has become higher: `hold` follows at once.
    if (isHeld && this.scroller.clientHeight !== this.room) return;
    // A picture may have come in the same frame: only what the reader scrolled may stay. At the very
    // end it wasn't the reader but the browser, which had no more room.
    if (this.scroller.scrollHeight !== this.height && !isHeld)
      this.undo(this.toEnd < 1 ? 0 : distance);
    else this.remember();
  }

  private undo(scrolledBy: number): void {
    const anchor = this.held.find(({ row }) => row.isConnected);
    const moved = anchor ? this.topOf(anchor.row) - anchor.top + scrolledBy : 0;
    if (Math.abs(moved) >= 0.5) this.scroller.scrollTop += moved;
    this.remember();
  }

  private remember(): void {
    const { scroller, pages } = this;
    this.scrollTop = scroller.scrollTop;
    this.height = scroller.scrollHeight;
    this.room = scroller.clientHeight;
    this.isAtEnd = this.toEnd <= AT_END;
    // To ask where a row is on a page that is out of sight would lay out all of that page.
    const page = this.middleOf(pages);
    const rows = pages[page]?.getElementsByClassName(this.rowClass) ?? pages;
    const row = this.middleOf(rows);
    const near = [row, row + 1, row - 1, row + 2, row - 2].map((index) => rows[index]);
    const edge = scroller.getBoundingClientRect().top;
    this.held = [...near, pages[page + 1], pages[page - 1]]
      .filter((element) => element !== undefined)
      .map((element) => ({ row: element, top: element.getBoundingClientRect().top - edge }));
    this.changed();
  }

  /** The number of the one that reaches the middle of what shows. */
  private middleOf(elements: HTMLCollectionOf<Element>): number {
    const { top, height } = this.scroller.getBoundingClientRect();
    const middle = top + height / 2;
    let low = 0;
    let high = elements.length - 1;
    while (low < high) {
      const index = (low + high + 1) >> 1;
      if (elements[index]!.getBoundingClientRect().top <= middle) low = index;
      else high = index - 1;
    }
    return low;
  }

  private topOf(element: Element): number {
    return element.getBoundingClientRect().top - this.scroller.getBoundingClientRect().top;
  }
}
