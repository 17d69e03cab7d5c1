import { computed, watch } from "vue";
import { appEvents } from "@/base/events/app-events";
import { t } from "@/base/language/texts";
import { LiveRecords } from "@/base/records/live-records";
import { type LoadingState, SharedLoad } from "@/base/records/shared-load";
import { SharedLoads } from "@/base/records/shared-loads";
import { createOnce } from "@/base/requests/create-once";
import { savedRecord } from "@/base/requests/saved-record";
import { ActiveItems } from "@/base/router/active-items";
import { UserService } from "@/base/session/user.service";
import { cachedEntry, plain } from "@/base/storage/stored-entry";
import { DelayedCallsService } from "@/base/update/delayed-calls.service";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { omit } from "@/base/utils/omit";
import { CacheService } from "@/common/cache/cache.service";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { EventDataService } from "./event-data.service";
import { startOf } from "./event-dates";
import type { GroupEvent, Notice, UserParticipation } from "./group-event";
import { waitsForPerson } from "./participation";

/** What the back end has said when it last told all changes. */
const lastUpdate = cachedEntry<string>("eventsLastUpdate");

/** What is stored serves the first screens. */
const REFRESH_DELAY = 6000;
const PERIOD = 3_600_000;

/** What those hear at once of others who have the group open. Everybody else follows what is unread. */
const NOTICES = [
  "update:event-new",
  "update:event-updated",
  "update:event-finalized",
  "update:event-deleted",
  "update:event-user-has-voted",
  "update:event-user-has-changed-participation",
] as const;

/** The events and polls of all groups of the signed-in person; past ones where somebody has looked at them. */
export class EventCacheService {
  private readonly data = inject(EventDataService);
  private readonly user = inject(UserService);
  private readonly serverErrors = inject(ServerErrorService);

  private readonly events = new LiveRecords<GroupEvent>("groupEvents");
  private readonly changes = new SharedLoad(async () => {
    // Those of groups that are gone have gone with them.
    if (!inject(GroupCacheService).isIncluded) return () => undefined;
    const asked = this.events.ask();
    const answer = await this.serverErrors.logged(
      "EventCacheService: Error refreshing events",
      this.data.loadEventsSinceLastUpdate(lastUpdate.value),
    );
    return () => {
      const gone = answer.userEventResponse.filter(({ markedAsTrash }) => markedAsTrash);
      const present = answer.userEventResponse.filter((event) => !gone.includes(event));
      const goneIds = gone.map(({ id }) => id);
      this.events.merge(present, asked, goneIds);
      lastUpdate.value = answer.lastUpdate;
    };
  });
  /** For each group that has been open. */
  private readonly lists = {
    upcoming: new SharedLoads((groupId) => this.loadEvents(groupId, false)),
    past: new SharedLoads((groupId) => this.loadEvents(groupId, true)),
  };
  private readonly waiting = computed(
    () =>
      new Set(
        Object.values(this.events.all).flatMap((event) =>
          waitsForPerson(event) ? event.groupId : [],
        ),
      ),
  );

  constructor() {
    const update = inject(VlUpdateService);
    update.onStartup(() => {
      // After the first sign-in, what the company has is known only now.
      watch(
        () => inject(GroupCacheService).isIncluded,
        () => this.user.signedIn() && this.refreshEvents(),
      );
      if (!this.user.signedIn()) return;
      if (!lastUpdate.value) return this.refreshEvents();
      const refresh = () => this.changes.run();
      void inject(DelayedCallsService).callWithDelayAndLowPrio(
        "events_refresh",
        REFRESH_DELAY,
        refresh,
      );
    });
    update.onSignInAndSignOut(
      () => this.refreshEvents(),
      () => this.clear(),
    );
    // What is over leaves the lists: when, the back end knows.
    update.onInterval(() => {
      const isOver = (event: GroupEvent) => startOf(event).getTime() < Date.now();
      if (this.upcoming().some(isOver)) this.refreshEvents();
    }, PERIOD);
    update.onPushNotification({
      onNew: async ({ eventId }) => void (eventId && this.refreshEvents()),
    });
    appEvents.on("badges:event:changed", () => this.refreshEvents());
    for (const notice of NOTICES) {
      appEvents.on(notice, ({ groupId }) => void this.refreshOpenGroup(groupId));
    }
    // Of groups that have only not been open for long, people still want to know what is on.
    appEvents.on("group:clearcache", ({ groupId }) => {
      if (!inject(GroupCacheService).existsCachedGroup(groupId)) this.forget(groupId);
    });
    const clear = () => {
      this.clear();
      this.refreshEvents();
    };
    const clearForGroup = (groupId: string) => {
      this.forget(groupId);
      return this.lists.upcoming.of(groupId).runAgain();
    };
    inject(CacheService).register({ name: "events", turn: "documents", clear, clearForGroup });
  }

  /** Whether there was an answer since the first sign-in. */
  get isKnown(): boolean {
    return Boolean(lastUpdate.value) || !inject(GroupCacheService).isIncluded;
  }

  /** By their start. */
  upcoming(groupId?: string): GroupEvent[] {
    return this.select(groupId, false).sort(byStart);
  }

  /** The last one first. */
  past(groupId: string): GroupEvent[] {
    return this.select(groupId, true).sort((one, other) => byStart(other, one));
  }

  /** The groups in which the person has yet to vote or to answer. */
  get groupsWaitingForPerson(): ReadonlySet<string> {
    return this.waiting.value;
  }

  find(eventId: string): GroupEvent | undefined {
    return this.events.all[eventId];
  }

  /** For one whose group nobody has named. Answers nothing where the person has no such event. */
  async findInAllGroups(eventId: string): Promise<GroupEvent | undefined> {
    if (!this.find(eventId)) await this.changes.runAgain().catch(() => undefined);
    return this.find(eventId);
  }

  /** Answers nothing for one that is gone. */
  async getOrLoad(groupId: string, eventId: string): Promise<GroupEvent | undefined> {
    return this.find(eventId) ?? this.reload(groupId, eventId);
  }

  async reload(groupId: string, eventId: string): Promise<GroupEvent | undefined> {
    const asked = this.events.ask();
    try {
      const event = await this.data.load(groupId, eventId);
      this.events.merge(event.markedAsTrash ? [] : [event], asked, [eventId]);
    } catch (error) {
      if (!this.serverErrors.notFound(error)) throw error;
      this.events.merge([], asked, [eventId]);
    }
    return this.find(eventId);
  }

  /** In the background. */
  refreshEvents(): void {
    this.changes.runAgain().catch(() => undefined);
  }

  /** Resolves when it has ended: `loadingState` tells how. */
  async loadList(groupId: string, kind: "upcoming" | "past"): Promise<void> {
    await this.lists[kind]
      .of(groupId)
      .run()
      .catch(() => undefined);
  }

  loadingState(groupId: string, kind: "upcoming" | "past"): LoadingState {
    return this.lists[kind].of(groupId).state(this.select(groupId, kind === "past").length === 0);
  }

  // Changes. Whoever makes them tells what has failed.

  async save(event: GroupEvent, notice: Notice, editor: object): Promise<GroupEvent> {
    return this.take(
      event.id ? this.data.update(event, notice) : this.create(event, notice, editor),
    );
  }

  publish = (event: GroupEvent, notice: Notice) => this.take(this.data.publish(event, notice));
  cancel = (event: GroupEvent, notice: Notice) => this.take(this.data.cancel(event, notice));

  async remove(event: GroupEvent, notice: Notice): Promise<void> {
    await this.data.moveToTrash(event, notice);
    this.events.remove(event.id);
  }

  vote = (event: GroupEvent, dateIds: string[], locationIds: string[]) =>
    this.take(this.data.vote(event, dateIds, locationIds));
  finalize = (...parameters: Parameters<EventDataService["finalize"]>) =>
    this.take(this.data.finalize(...parameters));
  saveUserParticipation = (event: GroupEvent, answer: UserParticipation) =>
    this.take(this.data.saveUserParticipation(event, answer));

  /** Says so, for the events may change under somebody's eyes. */
  private async refreshOpenGroup(groupId: string): Promise<void> {
    const notifications = inject(NotificationFactory);
    const isOpen = () => groupId === inject(ActiveItems).groupId;
    try {
      await this.changes.runAgain();
      appEvents.emit("refresh-badges");
      if (isOpen()) notifications.success(t("group.notification.refresh_events_success"));
    } catch (error) {
      if (!isOpen() || this.serverErrors.handleError(error, true)) return;
      void notifications.error(
        t("group.notification.body.event_list_refresh_error"),
        t("group.notification.title.event_list_refresh_error"),
      );
    }
  }

  private async take(answer: Promise<GroupEvent>): Promise<GroupEvent> {
    const { signInNumber } = this.user;
    const event = await answer;
    if (signInNumber !== this.user.signInNumber) throw new Error("The sign-in has ended");
    return this.events.take(event);
  }

  private create(event: GroupEvent, notice: Notice, editor: object): Promise<GroupEvent> {
    const { groupId } = event;
    return createOnce<GroupEvent>(
      {
        place: groupId,
        wanted: omit(event, "id", "lastModified"),
        id: "id",
        known: this.select(groupId, false),
        load: () => this.data.loadEvents(groupId),
        create: () => savedRecord(this.data.create(event), "id"),
      },
      { editor, save: (arrived) => this.data.update(arrived, notice) },
    );
  }

  private select(groupId: string | undefined, isPast: boolean): GroupEvent[] {
    return Object.values(this.events.all).filter(
      (event) => event.archived === isPast && (groupId ?? event.groupId) === event.groupId,
    );
  }

  /** What is new since the question stays, whatever the answer holds. */
  private async loadEvents(groupId: string, isPast: boolean): Promise<() => void> {
    const asked = this.events.ask();
    const events = await this.serverErrors.logged(
      "EventCacheService: Error loading events",
      isPast ? this.data.loadArchivedEvents(groupId) : this.data.loadEvents(groupId),
    );
    return () => {
      const shown = events.filter(({ markedAsTrash }) => !markedAsTrash);
      const before = this.select(groupId, isPast).map(({ id }) => id);
      this.events.merge(shown, asked, before);
    };
  }

  private forget(groupId: string): void {
    for (const { id } of Object.values(plain(this.events.all)).filter(
      (event) => event.groupId === groupId,
    )) {
      this.events.remove(id);
    }
    // The next answer holds everything again, also of this group.
    lastUpdate.value = undefined;
  }

  private clear(): void {
    this.events.clear();
    this.changes.drop();
    this.lists.upcoming.drop();
    this.lists.past.drop();
    lastUpdate.value = undefined;
  }
}

function byStart(one: GroupEvent, other: GroupEvent): number {
  const difference = startOf(one).getTime() - startOf(other).getTime();
  return difference || one.state.localeCompare(other.state) || (one.id < other.id ? -1 : 1);
}
