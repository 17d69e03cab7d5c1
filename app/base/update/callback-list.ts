import { describe, vlRemoteLogger } from "@/base/log/remote-logger";

/** Callbacks under keys, called in the order in which the keys came. */
export class CallbackList<T = void> {
  private readonly callbacks = new Map<string, (payload: T) => unknown>();

  constructor(
    private readonly name: string,
    /** What its callbacks are about, for the log. */
    private readonly kind: string,
  ) {}

  /** Refuses a key that is taken, unless it may be replaced: then the new callback takes its place. */
  add(key: string, callback: (payload: T) => unknown, allowReplace = false): void {
    if (!this.refuses(key, allowReplace)) this.callbacks.set(key, callback);
  }

  /** Whether the key is taken. That is a mistake of who registers, and logged as one. */
  refuses(key: string, allowReplace = false): boolean {
    if (allowReplace || !this.callbacks.has(key)) return false;
    vlRemoteLogger.error(`VlUpdateService: '${key}' already in ${this.name}`);
    return true;
  }

  /** Calls all of them. One that fails is logged and stops nobody. */
  call(payload: T, kind = this.kind): { key: string; result: unknown }[] {
    return [...this.callbacks].map(([key, callback]) => ({
      key,
      result: guard(kind, key, () => callback(payload)),
    }));
  }
}

export function guard<R>(kind: string, key: string, work: () => R): R | undefined {
  try {
    return work();
  } catch (error) {
    vlRemoteLogger.error(
      `VlUpdateService: Error calling ${kind} callback '${key}', error: ${describe(error)}`,
    );
    return undefined;
  }
}
