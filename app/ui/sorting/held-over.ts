/** So much of an entry belongs to its edges: dropped there, another one comes to stand beside it. */
const EDGE = 0.3;

interface Pointer {
  clientX: number;
  clientY: number;
}

/**
 * While an entry is dragged that may come to stand below another one: the entry over whose middle it is
 * held, which is marked. Near the edges it changes places with it.
 */
export class HeldOver {
  entry?: Element;

  constructor(
    private readonly list: Element,
    private readonly dragged: Element,
  ) {
    document.addEventListener("pointermove", this.follow);
  }

  /** Whether the pointer has come so far over an entry that the dragged one is to stand on its other side. */
  hasPassed(entry: Element, isDown: boolean, { clientY }: Pointer): boolean {
    const { top, bottom, edge } = measure(entry);
    return isDown ? clientY > bottom - edge : clientY < top + edge;
  }

  end(): void {
    document.removeEventListener("pointermove", this.follow);
    this.mark(undefined);
  }

  private follow = ({ clientX, clientY }: Pointer): void => {
    let entry = document.elementFromPoint(clientX, clientY);
    while (entry && entry.parentElement !== this.list) entry = entry.parentElement;
    if (!entry || entry === this.dragged) return this.mark(undefined);
    const { top, bottom, edge } = measure(entry);
    this.mark(clientY >= top + edge && clientY <= bottom - edge ? entry : undefined);
  };

  private mark(entry?: Element): void {
    this.entry?.classList.remove("is-held-over");
    this.entry = entry;
    entry?.classList.add("is-held-over");
  }
}

/** Those below an entry make it higher, and its edges stay as they are. */
function measure(entry: Element): { top: number; bottom: number; edge: number } {
  const { top, bottom } = entry.getBoundingClientRect();
  const below = entry.querySelector("ul")?.getBoundingClientRect().top ?? bottom;
  return { top, bottom, edge: EDGE * (below - top) };
}
