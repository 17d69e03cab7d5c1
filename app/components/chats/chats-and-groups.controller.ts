/*
 * Backs the page that lists groups and chats. Between entering and leaving it follows two things:
 * the calm order of the entries, at once, and the newest entries, once the page has been drawn.
 * The list is worked out anew on reading, from that order or by name, and is then narrowed by the
 * search input. Each visit has to end with beforeLeave(), which stops both.
 */
import { AppSystemService } from "@/base/tenant/app-system.service";
import { untilDrawn } from "@/base/utils/until-drawn";
import { BadgeCacheService } from "@/common/badges/badge-cache.service";
import { EventCacheService } from "@/common/group-events/event-cache.service";
import { CalmOrder } from "@/common/groups/calm-order";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { GroupMemberService } from "@/common/groups/group-member.service";
import { mayCreateChats, mayCreateGroups } from "@/common/groups/group-rights";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { listByName, listByNewest, search } from "@/common/groups/order-groups";
import { NewestEntriesService } from "@/common/messages/newest-entries.service";
import { Controller } from "@/controller";
import { inject } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";

/** All groups and chats by what is newest in them, or one of both kinds by name. */
export class ChatsAndGroupsController extends Controller {
  private readonly groups = inject(GroupCacheService);
  private readonly newest = inject(NewestEntriesService);
  private readonly system = inject(AppSystemService);

  searchInput = "";
  listViewActive = false;
  kind: "groups" | "chats" = "groups";
  /**
   * Gets a function rather than a list, so that the groups can be read again whenever the order
   * needs them. The id tells which entry is which.
   */
  private readonly order = new CalmOrder(
    () => listByNewest(this.groups.getGroupWrappers()),
    ({ group }) => group.id,
  );
  private stopOrder?: () => void;
  private stopFollowing?: () => void;

  override beforeEnter(): void {
    this.searchInput = "";
    this.stopOrder = this.order.follow();
    // What is known is there before anything is asked for it.
    void untilDrawn().then(() => {
      // The page may be left before it is drawn, and then nothing may start. If it is left and
      // entered again in that time, two callbacks arrive: the second finds the first one's stop
      // function and must not replace it, or the first following could never be ended.
      if (!this.isVisited || this.stopFollowing) return;
      this.stopFollowing = this.newest.follow();
      inject(BadgeCacheService).reload();
    });
  }

  override beforeLeave(): void {
    this.stopOrder?.();
    this.stopFollowing?.();
    // Cleared so that the check in beforeEnter() lets the next visit follow again.
    this.stopFollowing = undefined;
  }

  get state() {
    return this.groups.groupsLoadingState;
  }

  get list(): readonly GroupWrapper[] {
    const isOfKind = ({ group }: GroupWrapper) => Boolean(group.rapid) === (this.kind === "chats");
    // The kind matters only in the view by name. The order by newest holds groups and chats
    // together.
    const list = this.listViewActive
      ? listByName(this.groups.getGroupWrappers().filter(isOfKind))
      : this.order.entries;
    return search(list, this.searchInput);
  }

  /** Whether somebody who types a name also finds people with whom there is no chat yet. */
  get findsPeople(): boolean {
    const isSearching = Boolean(this.searchInput) && !this.listViewActive;
    return isSearching && this.system.maySeeUserDirectory();
  }

  get mayStartChat(): boolean {
    return mayCreateChats() || mayCreateGroups();
  }

  startChat(): void {
    void inject(GroupMemberService).selectMembersAndStartDirectMessage();
  }

  reload(): void {
    this.groups.reload();
    inject(EventCacheService).refreshEvents();
    void this.newest.refresh();
  }

  open(groupId: string): void {
    this.searchInput = "";
    void inject(NavigationService).navigateToGroup(groupId);
  }
}
