import { appEvents } from "@/base/events/app-events";
import { LiveRecords } from "@/base/records/live-records";
import { type LoadingState, SharedLoad } from "@/base/records/shared-load";
import { UserService } from "@/base/session/user.service";
import { cachedEntry, plain, type StoredEntry } from "@/base/storage/stored-entry";
import { DelayedCallsService } from "@/base/update/delayed-calls.service";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { BASE_CONFIG } from "@/config";
import { inject } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { CacheService } from "./cache.service";

/** What is stored serves the first screens. */
const REFRESH_DELAY = 20_000;

interface CompanyRecord {
  id: string;
  favorite?: boolean;
}

interface Calls<R> {
  load(): Promise<R[]>;
  /** For visitors, where the app has a public area. */
  loadPublic(): Promise<R[]>;
  /** Hears of those that the person may no longer see. */
  onGone?(ids: string[]): void;
}

/**
 * What a company offers its people, such as its calendars or maps: all of the records that the person may
 * see, in the order of the back end. They are loaded again when what somebody may see can have changed.
 */
export class CompanyRecords<R extends CompanyRecord> {
  private readonly user = inject(UserService);
  private readonly serverErrors = inject(ServerErrorService);
  private readonly records: LiveRecords<R>;
  private readonly order: StoredEntry<string[]>;

  private readonly list = new SharedLoad(async () => {
    const asked = this.records.ask();
    const answer = await this.serverErrors.logged(`Error loading ${this.name}`, this.load());
    return () => {
      const before = Object.keys(this.records.all);
      this.records.merge(answer, asked);
      this.order.value = answer.map(({ id }) => id);
      const gone = before.filter((id) => !this.records.all[id]);
      if (gone.length) this.calls.onGone?.(gone);
    };
  });

  constructor(
    private readonly name: "calendars" | "maps" | "links",
    private readonly calls: Calls<R>,
  ) {
    this.records = new LiveRecords<R>(name);
    this.order = cachedEntry(`${name}Order`);
    const reset = () => {
      this.records.clear();
      this.list.drop();
      this.order.value = undefined;
      this.reload();
    };
    const update = inject(VlUpdateService);
    update.onStartup(() => this.start());
    update.onSignInAndSignOut(reset, reset);
    const reload = () => this.reload();
    appEvents.on(`usertoken:${name}-have-changed`, reload);
    appEvents.on("userprofile:changed-own-userprofile", reload);
    appEvents.on("tenant-properties:updated", reload);
    inject(CacheService).register({ name, turn: "documents", clear: reset });
  }

  get all(): R[] {
    const known = this.order.value ?? [];
    const others = Object.keys(this.records.all).filter((id) => !known.includes(id));
    return [...known, ...others].flatMap((id) => this.records.all[id] ?? []);
  }

  get(id: string): R | undefined {
    return this.records.all[id];
  }

  get loadingState(): LoadingState {
    return this.list.state(this.all.length === 0);
  }

  async refresh(): Promise<R[]> {
    await this.list.run();
    return this.all;
  }

  /** For whoever is about to change one: others may have done so since this window has last asked. */
  async loadPresent(id: string): Promise<R | undefined> {
    await this.changed(`loading ${this.name}`, this.list.run());
    return plain(this.get(id));
  }

  /** In the background: whoever looks at the records sees whether it has failed. */
  reload(): void {
    this.list.runAgain().catch(() => undefined);
  }

  /** Takes over what a change has answered. */
  take(record: R): R {
    return this.records.take(record);
  }

  remove(id: string): void {
    this.records.remove(id);
  }

  /** Waits for a change. Where it fails, the person is told, and whoever has asked for it hears so too. */
  async changed<T>(change: string, answer: Promise<T>): Promise<T> {
    try {
      return await answer;
    } catch (error) {
      this.serverErrors.report(error, `Error ${change}`);
      throw error;
    }
  }

  /** The mark shows at once, and goes again where the back end refuses it. */
  async toggleFavorite(record: R, mark: (isFavorite: boolean) => Promise<R>): Promise<void> {
    const isFavorite = !record.favorite;
    record.favorite = isFavorite;
    try {
      this.take(await this.changed(`marking one of the ${this.name}`, mark(isFavorite)));
    } catch {
      record.favorite = !isFavorite;
    }
  }

  private async load(): Promise<R[]> {
    if (this.user.signedIn()) return this.calls.load();
    return BASE_CONFIG.switches.enablePublicArea ? this.calls.loadPublic() : [];
  }

  private start(): void {
    if (this.all.length === 0) return this.reload();
    void inject(DelayedCallsService).callWithDelayAndLowPrioWithoutSignInCheck(
      `${this.name}_load_${this.name}`,
      REFRESH_DELAY,
      () => this.list.run(),
    );
  }
}
