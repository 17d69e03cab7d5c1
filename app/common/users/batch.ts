type Answer<T> = (value: T) => void;

interface BatchOptions<T> {
  /** Loads all of them at once. */
  load: (ids: string[]) => Promise<unknown>;
  /** What one of them is answered with after the load, also where it has failed. */
  answer: (id: string) => T;
  /** How long after the last question the batch goes. */
  quietMs: number;
  /** With so many it goes at once. */
  most: number;
}

/** Gathers questions for single records, so that a screen full of them costs few requests. */
export class Batch<T> {
  private waiting = new Map<string, Answer<T>>();
  /** Also those that are being loaded: whoever asks meanwhile waits for the same answer. */
  private readonly promises = new Map<string, Promise<T>>();
  private going?: ReturnType<typeof setTimeout>;

  constructor(private readonly options: BatchOptions<T>) {}

  ask(id: string): Promise<T> {
    const present = this.promises.get(id);
    if (present) return present;

    const promise = new Promise<T>((resolve) => this.waiting.set(id, resolve));
    this.promises.set(id, promise);

    clearTimeout(this.going);
    if (this.waiting.size >= this.options.most) void this.go();
    else this.going = setTimeout(() => this.go(), this.options.quietMs);
    return promise;
  }

  private async go(): Promise<void> {
    const asked = this.waiting;
    this.waiting = new Map();
    // Who has failed to load is answered, too.
    await this.options.load([...asked.keys()]).catch(() => undefined);
    for (const [id, answer] of asked) {
      this.promises.delete(id);
      answer(this.options.answer(id));
    }
  }
}
