import { changedTexts, replaceTexts, textsOf } from "./texts-of";

interface States {
  before: object;
  after: object;
}

/**
 * The texts that somebody changes in a record, and on which each of them was written. Saving would take any other
 * text away from whoever wrote it.
 */
export class WrittenTexts {
  /** By their places. Where there is none, it is the text of the state before. */
  private readonly origins = new Map<string, string>();
  /** The answer may have got lost. */
  private readonly sent = new Map<string, string>();
  /** What stood there when the writer last insisted on his own. */
  private known?: Map<string, string>;

  constructor(private readonly states: () => States) {}

  /** Whether somebody else has rewritten one of them since. */
  haveCollidedWith(present: object): boolean {
    const there = textsOf(present);
    return [...this.changed()].some(
      ([place, { was, is }]) => ![was, is, this.sent.get(place)].includes(there.get(place) ?? ""),
    );
  }

  /** The writer knows what stands there, and what he sends now is his own. */
  insist(present: object): void {
    const there = (this.known = textsOf(present));
    for (const [place, { is }] of this.changed()) {
      this.origins.set(place, there.get(place) ?? "");
      this.sent.set(place, is);
    }
  }

  /** Takes over on which texts those were written that are changed elsewhere. */
  join({ before, after }: States): void {
    const here = textsOf(this.states().after);
    for (const [place, { was }] of changedTexts(before, after)) {
      const isKnown = this.known && this.known.get(place) === here.get(place);
      if (!isKnown && (here.get(place) ?? "") !== was) this.origins.set(place, was);
    }
  }

  /** From now on, changes are reckoned against another state. */
  rebase(change: () => void): void {
    const changed = this.changed();
    change();
    this.origins.clear();
    for (const place of this.changed().keys()) {
      const { was } = changed.get(place) ?? {};
      if (was !== undefined) this.origins.set(place, was);
    }
  }

  /** The state before, as it was when they were written. */
  withOrigins<T extends object>(before: T): T {
    const changed = [...this.changed()].filter(([, { was, is }]) => was !== is);
    replaceTexts(before, new Map(changed.map(([place, { was }]) => [place, was])));
    return before;
  }

  forget(): void {
    this.origins.clear();
  }

  private changed() {
    const { before, after } = this.states();
    const changed = changedTexts(before, after);
    for (const [place, text] of changed) text.was = this.origins.get(place) ?? text.was;
    return changed;
  }
}
