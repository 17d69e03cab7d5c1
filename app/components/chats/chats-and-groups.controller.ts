import { appEvents } from "@/base/events/app-events";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { GroupChangesService } from "@/common/groups/group-changes.service";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { NewestEntriesService } from "@/common/groups/newest-entries.service";
import { Controller } from "@/controller";
import { inject } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { listByName, listByNewest, search } from "./order-groups";

/** Only the open group says by itself that somebody has written. */
const REFRESH_PERIOD = 10_000;

/** All groups and chats by what is newest in them, or one of both kinds by name. */
export class ChatsAndGroupsController extends Controller {
  private readonly groups = inject(GroupCacheService);
  private readonly newest = inject(NewestEntriesService);

  searchInput = "";
  listViewActive = false;
  kind: "groups" | "chats" = "groups";
  /** Chats that are out of the list while the back end is still asked to hide them. */
  private hiding: string[] = [];
  private stopFollowing: (() => void)[] = [];

  override beforeEnter(): void {
    this.searchInput = "";
    const refresh = () => void this.newest.refresh();
    this.stopFollowing = [
      inject(VlUpdateService).onInterval(refresh, REFRESH_PERIOD),
      appEvents.on("refresh-badges", refresh),
    ];
    refresh();
  }

  override beforeLeave(): void {
    for (const stop of this.stopFollowing.splice(0)) stop();
  }

  get state() {
    return this.groups.groupsLoadingState;
  }

  get list(): GroupWrapper[] {
    const shown = this.groups
      .getGroupWrappers()
      .filter(({ group }) => !this.hiding.includes(group.id));
    const list = this.listViewActive
      ? listByName(shown.filter(({ group }) => Boolean(group.rapid) === (this.kind === "chats")))
      : listByNewest(shown);
    return search(list, this.searchInput);
  }

  reload(): void {
    this.groups.reload();
  }

  open(groupId: string): void {
    this.searchInput = "";
    void inject(NavigationService).navigateToGroup(groupId);
  }

  /** It leaves the list at once, and is back at once when that fails. */
  async hide(groupId: string): Promise<void> {
    this.hiding.push(groupId);
    try {
      await inject(GroupChangesService).hideGroup(groupId);
    } catch (error) {
      vlRemoteLogger.error("ChatsAndGroupsController: Error hiding a chat", error);
      void inject(NotificationFactory).unexpectedError();
    } finally {
      this.hiding = this.hiding.filter((id) => id !== groupId);
    }
  }

  /** Whoever is told of a failure has been told by the service. */
  toggleFavorite(wrapper: GroupWrapper): void {
    inject(GroupChangesService)
      .markGroupAsFavorite(wrapper)
      .catch(() => undefined);
  }
}
