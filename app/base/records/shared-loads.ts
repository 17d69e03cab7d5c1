import { SharedLoad } from "./shared-load";

/** A shared load for each id, such as that of all files of one group. */
export class SharedLoads<T> {
  private readonly loads = new Map<string, SharedLoad<T>>();

  constructor(private readonly load: (id: string) => Promise<() => T>) {}

  of(id: string): SharedLoad<T> {
    const load = this.loads.get(id) ?? new SharedLoad(() => this.load(id));
    this.loads.set(id, load);
    return load;
  }

  /** As if it had never been loaded. Without an id, that goes for all. */
  drop(id?: string): void {
    if (id) this.loads.get(id)?.drop();
    else for (const load of this.loads.values()) load.drop();
  }
}
