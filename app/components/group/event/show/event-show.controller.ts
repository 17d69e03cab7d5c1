/*
 * Shows one event or poll and starts what a member can do with it, such as editing, voting,
 * answering or exporting. The constructor begins two loads side by side, one for the event and one
 * for the members; what needs both stays undefined until both are there. Within the class, follow
 * is where the event is replaced, and it closes the dialog once there is none to show. Actions
 * that need the member ids go through withMembers, which waits for them and tries once more if
 * they are missing.
 */
import { t } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { UserService } from "@/base/session/user.service";
import { download } from "@/base/utils/download";
import { BadgeResetService } from "@/common/badges/badge-reset.service";
import { AttachedDocuments } from "@/common/documents/attached-documents";
import { EventCacheService } from "@/common/group-events/event-cache.service";
import { EventDataService } from "@/common/group-events/event-data.service";
import { mayMakeEvents } from "@/common/group-events/event-rights";
import { type GroupEvent, isPoll } from "@/common/group-events/group-event";
import { participantsOf } from "@/common/group-events/participation";
import { HiddenChatsService } from "@/common/groups/hidden-chats.service";
import { MessagesCacheService } from "@/common/messages/messages-cache.service";
import { restrictionsOf } from "@/common/users/restriction";
import { loadUserVisibility } from "@/common/users/user-visibility";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";
import { leaveDialogs } from "@/ui/modal/leave-dialogs";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { documentsOf } from "../documents-of";
import { EventEdits } from "../edit/event-edits";
import { TicketService, ticketOf } from "../tickets/ticket.service";

interface Parameters {
  groupId: string;
  eventId: string;
  /** From outside the group. */
  showJumpToGroupButton?: boolean;
}

/** One event or poll, with all that a member can do with it. */
export class EventShowController extends DialogController<Parameters, void> {
  private readonly cache = inject(EventCacheService);
  private readonly notifications = inject(NotificationFactory);
  private readonly dialogs = inject(VlModalService);

  readonly showJumpToGroupButton = this.parameters.showJumpToGroupButton;
  /** The last that is known of it. */
  event = this.cache.find(this.parameters.eventId);
  /** Unknown until they are loaded. */
  memberIds?: string[];
  /**
   * The event is passed as a function because follow replaces it; a plain value would stay the one
   * known at the start.
   */
  readonly documents = new AttachedDocuments(
    documentsOf(this.parameters.groupId, () => this.event),
  );
  /**
   * The promise is kept besides the ids, so that an action chosen early waits for the running load
   * and doesn't start a second one.
   */
  private members = this.loadMembers();
  /** Whoever deletes it there knows, and whoever is surprised there is told there. */
  private isInEditor = false;

  constructor(parameters: Parameters, close: () => void) {
    super(parameters, close);
    const { groupId, eventId } = parameters;
    // What others do with the event comes the way that messages come.
    this.untilEnd(
      () => this.documents.end(),
      inject(MessagesCacheService).listenMeanwhile(groupId),
    );
    void inject(BadgeResetService).resetBadgeGroupEventBadgeForOneEvent(groupId, eventId);
    void this.load();
  }

  get wrapper() {
    return inject(HiddenChatsService).findGroup(this.parameters.groupId);
  }

  get mayEdit(): boolean {
    // While the event is unknown, only the rights in the group decide.
    return mayMakeEvents(this.wrapper) && !this.event?.archived;
  }

  get participants() {
    return this.event && this.memberIds && participantsOf(this.event, this.memberIds);
  }

  /** Those who have left the group since don't count. */
  get voterIds(): string[] {
    // Until the members are loaded nobody passes the filter, so the list is empty even if votes
    // are there.
    return (this.event?.usersAlreadyVoted ?? []).filter((id) => this.memberIds?.includes(id));
  }

  /** What the ticket says to whoever scans it. */
  get ticket(): string | undefined {
    const { options, userParticipation } = this.event ?? {};
    // Both are needed: the event gives out tickets, and the user's own participation is JOIN.
    const hasTicket = options?.generateTicket && userParticipation?.participationState === "JOIN";
    return hasTicket ? ticketOf(this.event!, inject(UserService).getUserId()!) : undefined;
  }

  /** Takes over what the cache holds. One that is gone is gone here, too; one that is over stays. */
  async follow(event?: GroupEvent): Promise<void> {
    const { groupId, eventId } = this.parameters;
    // Without an answer nobody knows whether it is there.
    const present = event ?? (await this.cache.reload(groupId, eventId).catch(() => null));
    // Null stands for a failed reload and leaves the last known event in place. Undefined is an
    // answer, too: the event is gone, and the field is cleared.
    if (present !== null) this.event = present;
    if (this.event || this.hasEnded) return;
    // After a failed reload with nothing known from before, the dialog closes without this
    // message, as the event may well exist.
    if (present === undefined && !this.isInEditor) {
      this.notifications.info(t("messages.notification.body.event_doesnt_exist"));
    }
    this.closeModal();
  }

  async edit(): Promise<void> {
    const { groupId, eventId } = this.parameters;
    // Set before the editor opens, so that a deletion noticed meanwhile isn't told twice. After
    // "deleted" it stays true, because follow may come to know of it only later.
    this.isInEditor = true;
    const end = await this.dialogs.showEditEvent({
      groupId,
      eventId,
      isPoll: isPoll(this.event!),
    });
    this.isInEditor = end === "deleted";
  }

  async publish(): Promise<void> {
    await new EventEdits(this.event!).publish();
  }

  async vote(isFinalizeEventMode = false): Promise<void> {
    await this.withMembers((parameters) =>
      this.dialogs.showVoteEvent({ ...parameters, isFinalizeEventMode }),
    );
  }

  async answer(): Promise<void> {
    // A draft or a canceled event takes no answers, so the dialog doesn't open.
    if (!this.event!.published || this.event!.canceled) return;
    await this.withMembers((parameters) => this.dialogs.showEventSetParticipation(parameters));
  }

  async showParticipants(): Promise<void> {
    await this.withMembers((parameters) => this.dialogs.showEventParticipants(parameters));
  }

  checkIn(): void {
    void inject(TicketService).checkIn(this.event!);
  }

  async downloadIcsFile(): Promise<void> {
    // Loading and downloading share one catch: whichever fails, the member gets the same message.
    try {
      const calendar = await inject(EventDataService).loadIcsFile(this.event!);
      await download(new Blob([calendar], { type: "text/calendar" }), `${this.event!.name}.ics`);
    } catch {
      void this.notifications.error(
        t("events.notification.body.save_calendar_entry_error"),
        t("events.notification.title.save_calendar_entry_error"),
      );
      // Without this return the hint about the saved file would follow the error.
      return;
    }
    const isTold = await inject(VlPopupService).showWithDoNotShowAgainOption(
      t("events.notification.title.save_ics_file_success"),
      t("events.notification.body.save_ics_file_success"),
      "doNotShowOpenIcsFile",
    );
    // Where the popup didn't tell it, a short notification does, so that the member hears of the
    // file either way.
    if (!isTold)
      this.notifications.info(t("events.notification.notification.save_ics_file_success"));
  }

  async exportVotes(): Promise<void> {
    await this.withMembers(async ({ memberIds }) => {
      try {
        // Loaded only when somebody exports; a failed import ends in the same catch as a failed
        // export.
        const { exportVotes } = await import("./export-votes");
        await exportVotes(this.event!, memberIds);
      } catch (error) {
        inject(ServerErrorService).report(error, "EventShowController: Error exporting the votes");
      }
    });
  }

  async jumpToGroup(): Promise<void> {
    // Open dialogs have to be left first; if that is refused, the user stays here.
    if (!(await leaveDialogs())) return;
    void inject(NavigationService).navigateToGroup(this.parameters.groupId);
  }

  private async load(): Promise<void> {
    const { groupId, eventId } = this.parameters;
    // If neither the field nor getOrLoad has an event, follow gets undefined and reloads by
    // itself. Only that second answer tells an event that is gone from one that can't be reached.
    await this.follow(
      this.event ?? (await this.cache.getOrLoad(groupId, eventId).catch(() => undefined)),
    );
  }

  /** Who the members are decides what the dialogs of an event say: they don't open without. */
  private async withMembers(
    open: (parameters: { eventId: string; memberIds: string[] }) => Promise<unknown>,
  ): Promise<void> {
    await this.members;
    // Missing ids after the wait mean that the first load failed. The second attempt replaces the
    // promise, so that later calls wait for this one.
    if (!this.memberIds) await (this.members = this.loadMembers());
    const { memberIds } = this;
    // Not awaited: withMembers is done as soon as the dialog or the export has begun. An empty
    // list of members still opens it, only a missing one doesn't.
    if (memberIds) void open({ eventId: this.parameters.eventId, memberIds });
    else void this.notifications.unexpectedError();
  }

  private async loadMembers(): Promise<void> {
    const wrapper = await inject(HiddenChatsService).loadGroup(this.parameters.groupId);
    try {
      const users = await loadUserVisibility(restrictionsOf(wrapper?.group ?? {}));
      this.memberIds = users.map(({ user }) => user.id);
    } catch (error) {
      // The error goes no further than the log; memberIds stays undefined, and withMembers takes
      // that as the sign to try again.
      vlRemoteLogger.error("EventShowController: Error loading the members", error);
    }
  }
}
