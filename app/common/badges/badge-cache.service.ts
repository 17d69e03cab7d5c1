import { type AppEvents, appEvents } from "@/base/events/app-events";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { SharedLoad } from "@/base/records/shared-load";
import { appRouter } from "@/base/router/app-router";
import { afterSignOut } from "@/base/session/sign-out";
import { UserService } from "@/base/session/user.service";
import { cachedIds, plain } from "@/base/storage/stored-entry";
import { DelayedCallsService } from "@/base/update/delayed-calls.service";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { inSlices } from "@/base/utils/in-slices";
import { isEqual } from "@/base/utils/is-equal";
import { wait } from "@/base/utils/wait";
import { inject } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import type { BadgesFromServer, BadgesResponse } from "./badge";
import { BadgeChange, type BadgeEdit, withItem } from "./badge-change";
import { type BadgeCounts, type BadgeKind, countBadges } from "./badge-counts";
import { BadgeDataService } from "./badge-data.service";
import { badgeOwners } from "./badge-owners";
import { tellNewItems } from "./tell-new-items";

interface BadgeNews<K extends BadgeKind> {
  /** Of the group, channel, task list or form. */
  id: string;
  /** The numbers that have grown. It may be none: something was read. */
  grown: (keyof BadgeCounts<K>)[];
}

declare module "@/base/events/app-events" {
  interface AppEvents {
    "badges:groups": BadgeNews<"group">;
    "badges:channels": BadgeNews<"channel">;
    "badges:tasks": BadgeNews<"taskContainer">;
    "badges:forms": BadgeNews<"form">;
    "badges:new-document-dispatch-entries": void;
    "task-container:new": unknown;
    "form-template:new": { id: string };
  }
}

interface NewMessage {
  id: string;
  messageType: string;
  content: string;
  userId: string;
  creationDate: number;
}

interface Question {
  /** The moment of it, among those in which the back end learned of changes. */
  asked: number;
  signInNumber: number;
}

interface KindInfo {
  /** Where its badges stand in an answer. */
  field: keyof BadgesResponse;
  changed: keyof AppEvents;
  /** For the cache that lacks the owner of some badges. */
  unknown: keyof AppEvents;
}

const KINDS: Record<BadgeKind, KindInfo> = {
  group: { field: "badges", changed: "badges:groups", unknown: "group:new" },
  channel: { field: "channelBadges", changed: "badges:channels", unknown: "channel:new" },
  taskContainer: {
    field: "taskContainerBadges",
    changed: "badges:tasks",
    unknown: "task-container:new",
  },
  form: { field: "formBadges", changed: "badges:forms", unknown: "form-template:new" },
};

const newDispatchEntries = cachedIds("newDispatchEntries");

const INTERVAL = 70_000;
/** Whoever goes on to another page wants to see what others have done meanwhile. */
const PAGE_INTERVAL = 10_000;
const PAGE_DELAY = 300;
const INTERVAL_DELAY = 4000;
const RESUME_DELAY = 100;

/** What the signed-in person has not read yet, written on the groups, channels and the like that it is in. */
export class BadgeCacheService {
  private readonly data = inject(BadgeDataService);
  private readonly user = inject(UserService);
  private moment = 0;
  private askedAt = Date.now();
  /** The moment of the question to which the latest answer belongs. */
  private latestAnswer = 0;
  private changes: BadgeChange[] = [];
  /** Whose owners some cache was told to look for. */
  private readonly unknown = new Map<string, BadgesFromServer>();
  private readonly load = new SharedLoad(async () => {
    this.askedAt = Date.now();
    const question = this.ask();
    const answer = await inject(ServerErrorService).logged(
      "BadgeCacheService: Error loading badges",
      this.data.loadBadgesForUser(),
    );
    await this.takeOver(answer, question);
    return () => undefined;
  });

  constructor() {
    const update = inject(VlUpdateService);
    const delayed = inject(DelayedCallsService);
    const load = () => this.load.run();
    update.afterStartup(() => {
      // Whose list is still to come says itself when it is there.
      if (badgeOwners.group.all().length > 0) this.reload();
    });
    appEvents.on("refresh-badges", () => this.reload());
    afterSignOut(() => this.forget());
    update.onInterval(
      () => void delayed.callWithDelayAndLowPrio("badges_interval", INTERVAL_DELAY, load),
      INTERVAL,
    );
    appRouter.afterEach(() => {
      const rest = this.askedAt + PAGE_INTERVAL - Date.now();
      const delay = Math.max(PAGE_DELAY, rest);
      void delayed.callWithDelayAndLowPrio("badges_page", delay, () => this.untilKnown());
    });
    update.onResumeOrOnline(
      () => void delayed.callWithDelayAndLowPrio("badges_resume", RESUME_DELAY, load),
    );
    update.onPushNotification({
      onNew: async ({ type }) => (type === "GROUP_TRASHED" ? undefined : load()),
    });
  }

  /** Of the documents that were delivered to the person and not opened yet. */
  getDispatchMappingBadges(): string[] {
    return newDispatchEntries.value ?? [];
  }

  refresh(): Promise<void> {
    return this.load.runAgain();
  }

  /**
   * What is new is marked before it counts as seen: a link may lead to what the app has not heard of yet. Where
   * there is no answer, nobody waits for one.
   */
  async untilKnown(): Promise<void> {
    const isRecent = Date.now() - this.askedAt < PAGE_INTERVAL;
    if (this.load.state(true) === "loaded" && isRecent) return;
    await this.load.run().catch(() => undefined);
  }

  /** Asks anew, in the background: the numbers stay as they are when that fails. */
  reload(): void {
    if (this.user.signedIn()) this.refresh().catch(() => undefined);
  }

  /**
   * Shows at once what the person has read or marked, and tells the back end. Unless that is to hear of
   * it in any case, it does so where there was something to change, also in an answer that is on its way.
   */
  async change(
    kind: BadgeKind,
    id: string,
    edit: BadgeEdit,
    tell: () => Promise<unknown>,
    isForced = false,
  ): Promise<void> {
    const { signInNumber } = this.user;
    // Screens say what was seen on them also when the sign-out has closed them.
    if (!this.user.signedIn()) return;
    const change = new BadgeChange(kind, id, edit);
    this.changes.push(change);
    const record = plain(badgeOwners[kind].find(id))?.badgesFromServer;
    if (record) this.write(kind, id, change.applyTo(record));
    try {
      if (!isForced && this.load.isRunning) await this.load.run().catch(() => undefined);
      if (signInNumber !== this.user.signInNumber) return;
      if (!isForced && !change.hasChangedAnything) return;
      await tell();
      change.knownSince = ++this.moment;
    } finally {
      if (change.knownSince === Infinity)
        this.changes = this.changes.filter((one) => one !== change);
    }
  }

  /**
   * Counts what has come over the live line where the person does not look. The back end knows of it
   * already, and says so when it is asked next.
   */
  countMessage(groupId: string, message: NewMessage): void {
    const { id, messageType, content, userId: originatorUserId, creationDate } = message;
    const createdAt = new Date(creationDate).toISOString();
    const edit =
      messageType === "DOCUMENT"
        ? withItem("galleryDocumentNew", { id: content, createdAt, originatorUserId })
        : withItem("messageNew", { id, createdAt, originatorUserId });
    void this.change("group", groupId, edit, async () => undefined, true);
  }

  /** Marks everything as read. What remains, the back end says. */
  async resetAllBadges(): Promise<void> {
    const question = this.ask();
    const answer = await this.data.resetAllBadges();
    // It knows of everything that was read before.
    await this.takeOver(answer, { ...question, asked: ++this.moment });
  }

  private ask(): Question {
    return { asked: ++this.moment, signInNumber: this.user.signInNumber };
  }

  /** Many groups take longer than a frame: in between, the app does what else there is to do. */
  private async takeOver(answer: BadgesResponse, question: Question): Promise<void> {
    const { asked, signInNumber } = question;
    const isOutdated = () => signInNumber !== this.user.signInNumber || asked < this.latestAnswer;
    if (isOutdated()) return;
    this.latestAnswer = asked;
    this.changes = this.changes.filter(({ knownSince }) => knownSince > asked);
    // Reading the answer has taken its time, too.
    await wait(0);
    const records = (Object.keys(KINDS) as BadgeKind[]).flatMap((kind) => {
      const ofKind = (answer[KINDS[kind].field] ?? {}) as Record<string, BadgesFromServer>;
      // What all begin with is no news. What one begins with is, where others were there before.
      const isNews = badgeOwners[kind].all().some(([, owner]) => plain(owner).badges);
      return Object.entries(ofKind).map(([id, record]) => ({ kind, id, record, isNews }));
    });
    for await (const { kind, id, record, isNews } of inSlices(records)) {
      if (isOutdated()) return;
      this.takeRecord(kind, id, record, isNews);
    }
    if (isOutdated()) return;
    this.takeDispatchEntries(answer);
  }

  private takeRecord(kind: BadgeKind, id: string, record: BadgesFromServer, isNews: boolean): void {
    if (!record?.lastModifiedDisplay) {
      vlRemoteLogger.error(`BadgeCacheService: There are no badges for the ${kind} ${id}`);
      return;
    }
    const edited = this.changes
      .filter((change) => change.kind === kind && change.id === id)
      .reduce((present, change) => change.applyTo(present), record);
    this.write(kind, id, edited, isNews);
  }

  private write<K extends BadgeKind>(
    kind: K,
    id: string,
    record: BadgesFromServer,
    isNews = false,
  ): void {
    const owner = badgeOwners[kind].find(id);
    if (!owner) return this.reportUnknown(kind, id, record);
    // Plain data tells much faster than live objects that nothing has changed.
    const { badgesFromServer: former, badges: before, newestBadgeDate = "" } = plain(owner);
    if (isEqual(former, record)) return;
    const counts = countBadges(kind, record);
    owner.badgesFromServer = record;
    // Also the same ones: of two windows that write at once, one stores both.
    owner.badges = counts;
    if (newestBadgeDate < record.lastModifiedDisplay) {
      owner.newestBadgeDate = record.lastModifiedDisplay;
    }
    if (kind === "group") tellNewItems(id, record, former);
    if (before || isNews) emit(KINDS[kind].changed, { id, grown: grownSince(before, counts) });
  }

  /** Once, until something changes there: the company may have switched its kind off. */
  private reportUnknown(kind: BadgeKind, id: string, record: BadgesFromServer): void {
    const place = `${kind}/${id}`;
    if (isEqual(this.unknown.get(place), record)) return;
    this.unknown.set(place, record);
    emit(KINDS[kind].unknown, { id });
  }

  private takeDispatchEntries({ dispatchMappingBadges = {} }: BadgesResponse): void {
    const before = newDispatchEntries.value;
    const entries = Object.values(dispatchMappingBadges).flatMap(
      ({ dispatchMappingEntryNew }) => dispatchMappingEntryNew?.values?.map(({ id }) => id) ?? [],
    );
    if (isEqual(before, entries)) return;
    newDispatchEntries.value = entries;
    if (before && entries.length > before.length) {
      appEvents.emit("badges:new-document-dispatch-entries");
    }
  }

  private forget(): void {
    this.load.drop();
    this.changes = [];
    this.unknown.clear();
  }
}

function grownSince(before: BadgeCounts | undefined, after: BadgeCounts): string[] {
  return Object.entries(after).flatMap(([name, count]) =>
    count > (before?.[name as keyof BadgeCounts] ?? 0) ? name : [],
  );
}

/** The events of a kind carry what those of the others do. */
function emit(name: keyof AppEvents, payload: object): void {
  appEvents.emit(name as "group:new", payload);
}
