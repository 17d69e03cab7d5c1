import { watch } from "vue";
import { appEvents } from "@/base/events/app-events";
import { LiveRecords } from "@/base/records/live-records";
import { type LoadingState, SharedLoad } from "@/base/records/shared-load";
import { createOnce } from "@/base/requests/create-once";
import { UserService } from "@/base/session/user.service";
import { cachedIds, plain, type StoredEntry } from "@/base/storage/stored-entry";
import { DelayedCallsService } from "@/base/update/delayed-calls.service";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { BASE_CONFIG } from "@/config";
import { inject } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { CacheService } from "./cache.service";
import { toggleFavorite } from "./toggle-favorite";

/** What is stored serves the first screens. */
const REFRESH_DELAY = 20_000;

interface CompanyRecord {
  id: string;
  favorite?: boolean;
}

interface Calls<R> {
  load(): Promise<R[]>;
  /** For visitors, where the app has a public area. */
  loadPublic?(): Promise<R[]>;
  /** For administrators: also those that they may not read themselves. */
  loadAll?(): Promise<R[]>;
  /** Whether the company has this part of the app. Without it there are no records, and nobody asks for any. */
  isIncluded?(): boolean;
  /** Hears of those that the person may no longer see. */
  onGone?(ids: string[]): void;
}

/** Rights in the token of the sign-in say who sees these. */
const BY_TOKEN = ["calendars", "maps", "links"] as const;

/**
 * What a company offers its people, such as its calendars or maps: all of the records that the person may
 * see, in the order of the back end. They are loaded again when what somebody may see can have changed.
 * Where the app adds to a record, it stands in a wrapper, as in `LiveRecords`.
 */
export class CompanyRecords<R extends CompanyRecord, T extends object = R> {
  private readonly user = inject(UserService);
  private readonly serverErrors = inject(ServerErrorService);
  private readonly records: LiveRecords<R, T>;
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
    private readonly name:
      (typeof BY_TOKEN)[number] | "taskContainers" | "formTemplates" | "dispatchDefinitions",
    private readonly calls: Calls<R>,
    private readonly field?: keyof T,
    onChange?: (item: T) => void,
  ) {
    this.records = new LiveRecords<R, T>(name, field, onChange);
    this.order = cachedIds(`${name}Order`);
    const reset = () => {
      this.records.clear();
      this.list.drop();
      this.order.value = undefined;
      void this.reload();
    };
    const update = inject(VlUpdateService);
    update.onStartup(() => this.start());
    update.onSignInAndSignOut(reset, reset);
    const reload = () => void this.reload();
    const family = BY_TOKEN.find((one) => one === name);
    if (family) appEvents.on(`usertoken:${family}-have-changed`, reload);
    appEvents.on("userprofile:changed-own-userprofile", reload);
    appEvents.on("tenant-properties:updated", reload);
    appEvents.on("visitor:online", reload);
    watch(() => this.isIncluded, reload);
    inject(CacheService).register({ name, turn: "documents", clear: reset });
  }

  get all(): T[] {
    const known = this.order.value ?? [];
    const others = Object.keys(this.records.all).filter((id) => !known.includes(id));
    return [...known, ...others].flatMap((id) => this.records.all[id] ?? []);
  }

  get(id: string): T | undefined {
    return this.records.all[id];
  }

  get loadingState(): LoadingState {
    return this.list.state(this.all.length === 0);
  }

  async refresh(): Promise<T[]> {
    await this.list.run();
    return this.all;
  }

  /** For whoever is about to change one: others may have done so since this window has last asked. */
  async loadPresent(id: string): Promise<R | undefined> {
    await this.changed(`loading ${this.name}`, this.list.runAgain());
    const item = this.get(id);
    if (item) return plain(this.recordOf(item));
    if (!this.calls.loadAll || !this.user.hasRoleAdmin()) return undefined;
    const all = await this.changed(`loading all ${this.name}`, this.calls.loadAll());
    return all.find((record) => record.id === id);
  }

  /** All of the company, for its administrators. Where that fails, the page says so. */
  loadAll(): Promise<R[]> {
    return this.serverErrors.logged(`Error loading all ${this.name}`, this.calls.loadAll!());
  }

  /** In the background: whoever looks at the records sees whether it has failed. */
  reload(): Promise<void> {
    return this.list.runAgain().catch(() => undefined);
  }

  /** Takes over what a change has answered. */
  take(record: R): T {
    return this.records.take(record);
  }

  /** As `take`, where an administrator may have changed what is none of the records here. */
  follow(record: R): void {
    if (this.get(record.id)) this.take(record);
  }

  remove(id: string): void {
    this.records.remove(id);
    this.calls.onGone?.([id]);
  }

  /** Waits for a change. Where it fails, the person is told, and whoever has asked for it hears so too. */
  changed<A>(change: string, answer: Promise<A>): Promise<A> {
    return this.serverErrors.told(`Error ${change}`, answer);
  }

  /** Answers the new record, or what the call for it does. */
  createOnce<A>(wanted: Partial<R>, create: () => Promise<A>): Promise<R | A> {
    const { load, loadAll = load } = this.calls;
    return createOnce<R, A>({
      place: this.name,
      wanted,
      id: "id",
      known: this.all.map((item) => this.recordOf(item)),
      // Administrators may create what they don't see themselves.
      load: this.user.hasRoleAdmin() ? loadAll : load,
      create,
    });
  }

  toggleFavorite(item: T, mark: (isFavorite: boolean) => Promise<R>): Promise<void> {
    return toggleFavorite(
      () => this.recordOf(item),
      async (isFavorite) =>
        this.take(await this.changed(`marking one of the ${this.name}`, mark(isFavorite))),
    );
  }

  private recordOf(item: T): R {
    return (this.field ? item[this.field] : item) as R;
  }

  private get isIncluded(): boolean {
    return this.calls.isIncluded?.() ?? true;
  }

  private async load(): Promise<R[]> {
    if (!this.isIncluded) return [];
    if (this.user.signedIn()) return this.calls.load();
    return (BASE_CONFIG.switches.enablePublicArea && (await this.calls.loadPublic?.())) || [];
  }

  private start(): void {
    if (this.all.length === 0) return void this.reload();
    void inject(DelayedCallsService).callWithDelayAndLowPrioWithoutSignInCheck(
      `${this.name}_load_${this.name}`,
      REFRESH_DELAY,
      () => this.list.run(),
    );
  }
}
