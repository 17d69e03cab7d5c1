type Callback<T> = (payload: T) => unknown;

/** Who wants to hear of one thing, in the order in which they came. */
export class CallbackList<T = void> {
  private readonly entries = new Set<{ callback: Callback<T> }>();

  /** Answers the function that ends it. */
  add(callback: Callback<T>): () => void {
    const entry = { callback };
    this.entries.add(entry);
    return () => void this.entries.delete(entry);
  }

  /** Answers what the callbacks have answered. One that fails is reported and stops nobody. */
  call(payload: T): unknown[] {
    return [...this.entries].map((entry) => {
      // An earlier callback may have closed the screen to which this one belongs.
      if (!this.entries.has(entry)) return undefined;
      try {
        return entry.callback(payload);
      } catch (error) {
        reportError(error);
        return undefined;
      }
    });
  }
}
