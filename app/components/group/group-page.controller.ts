import { watch } from "vue";
import { VlKeyboardService } from "@/base/keyboard/vl-keyboard.service";
import { t } from "@/base/language/texts";
import { ActiveItems } from "@/base/router/active-items";
import { appRouter, type StateName } from "@/base/router/app-router";
import { DocumentCacheService } from "@/common/documents/document-cache.service";
import { EventCacheService } from "@/common/group-events/event-cache.service";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { GroupChangesService } from "@/common/groups/group-changes.service";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { UserCacheService } from "@/common/users/user-cache.service";
import { Controller } from "@/controller";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { addressOf } from "@/ui/navigation/address";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";

/** Keeps the address and the open group in step while one of the group's pages is open. */
export class GroupPageController extends Controller {
  /** It stays while the page is out of sight: whoever comes back finds the page as it was. */
  wrapper?: GroupWrapper;
  readonly events = inject(EventCacheService);
  readonly documents = inject(DocumentCacheService);
  private readonly activeItems = inject(ActiveItems);
  private readonly groups = inject(GroupCacheService);
  private readonly users = inject(UserCacheService);
  private readonly navigation = inject(NavigationService);
  private stopFollowing = () => {};

  constructor() {
    super();
    // Out of the groups, and not through all that were open before.
    this.navigation.initSwipeBackFunction(({ type }) =>
      type === "group" ? "chatsAndGroups" : undefined,
    );
  }

  override beforeEnter(): void {
    const { currentRoute } = appRouter;
    // Pages that are kept for later, or are about to be, leave the address to the one that is open.
    const state = currentRoute.value.name;
    const stopFollowingAddress = watch(
      () => currentRoute.value.query,
      () => currentRoute.value.name === state && void this.followAddress(state),
      { immediate: true },
    );
    const stopFollowingGroup = watch(
      () => [this.activeItems.groupId, this.groups.activeGroupWrapper] as const,
      ([groupId, wrapper]) => {
        // Without any, the person is on the way out.
        if (groupId) this.wrapper = wrapper;
      },
      { immediate: true },
    );
    this.stopFollowing = () => {
      stopFollowingAddress();
      stopFollowingGroup();
    };
  }

  override beforeLeave(): void {
    this.stopFollowing();
  }

  get isPartnerAbsent(): boolean {
    const partner = this.wrapper?.otherPersonUserId;
    return Boolean(partner && this.users.getCachedUser(partner).smallProfile.isUserAbsent);
  }

  get hasFailed(): boolean {
    return !this.wrapper && this.groups.groupsLoadingState.endsWith("_error");
  }

  tryAgain(): void {
    this.groups.openActiveGroup();
  }

  openTab(state: StateName, groupId = this.wrapper?.group.id): void {
    inject(VlKeyboardService).closeKeyboard();
    void appRouter.replace(addressOf(state, { groupId }));
  }

  showSettings(): void {
    void inject(VlModalService).showGroupSettings({ groupWrapper: this.wrapper! });
  }

  /** The faces of a chat lead to the people. */
  showPeople(): void {
    const userId = this.wrapper?.otherPersonUserId;
    const modals = inject(VlModalService);
    if (userId) void modals.showUserProfile({ userId, hideStartChatButton: true });
    else this.openTab("home.main.group.members");
  }

  /** Who gets the address by mail finds the same place, also in another company than the last one. */
  private async followAddress(state: StateName): Promise<void> {
    const { query } = appRouter.currentRoute.value;
    const { groupId, userId, eventId, galleryId } = query;
    if (userId) return this.openChat(String(userId));
    if (!groupId && eventId) return this.openEvent(String(eventId));
    if (!groupId) return this.openLastGroup(state);
    this.groups.setActiveGroup(String(groupId));
    this.navigation.pushGroupToHistory(String(groupId));
    const place = (eventId && "events") || (galleryId && "documents");
    const name = place && (`home.main.group.${place}` as const);
    if (name && name !== state) await appRouter.replace({ name, query });
  }

  private openLastGroup(state: StateName): void {
    const groupId = this.wrapper?.group.id ?? this.groups.lastOpenedGroupId;
    if (groupId) this.openTab(state, groupId);
    else this.navigation.replaceByHome();
  }

  /** Links in mails name only the event. */
  private async openEvent(eventId: string): Promise<void> {
    const event = await this.events.findInAllGroups(eventId);
    const { query } = appRouter.currentRoute.value;
    if (query.eventId !== eventId) return;
    if (event) {
      const { groupId } = event;
      await appRouter.replace({ name: "home.main.group.events", query: { ...query, groupId } });
      return;
    }
    this.navigation.replaceByHome();
    void inject(NotificationFactory).error(
      t("navigation.notification.error.body.event_doesnt_exist_anymore"),
      t("navigation.notification.error.title.event_doesnt_exist_anymore"),
    );
  }

  /** An address that names a person leads to the chat with that person. */
  private async openChat(userId: string): Promise<void> {
    const notifications = inject(NotificationFactory);
    notifications.showWithSpinner();
    const isKnown = await this.isKnown(userId);
    const changes = inject(GroupChangesService);
    const chat = isKnown && (await changes.startDirectMessage([userId]).catch(() => undefined));
    notifications.hide();
    if (!isKnown) {
      void notifications.error(
        t("appconfig.notification.body.url_not_found"),
        t("appconfig.notification.title.url_not_found"),
      );
    }
    // Why else there is none, the person has been told.
    if (!chat) return this.navigation.replaceByHome();
    const groupId = chat.group.id;
    // Whoever goes back would only be led here again.
    await appRouter.replace({ name: "home.main.group.messages", query: { groupId } });
  }

  /** Without an answer, somebody counts as known: beginning the chat says what is wrong. */
  private async isKnown(userId: string): Promise<boolean> {
    try {
      return !(await this.users.refreshUser(userId)).smallProfile.deleted;
    } catch (error) {
      return !inject(ServerErrorService).notFound(error);
    }
  }
}
