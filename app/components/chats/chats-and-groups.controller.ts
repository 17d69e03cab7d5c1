import { AppSystemService } from "@/base/tenant/app-system.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { BadgeCacheService } from "@/common/badges/badge-cache.service";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { GroupChangesService } from "@/common/groups/group-changes.service";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { NewestEntriesService } from "@/common/groups/newest-entries.service";
import { Controller } from "@/controller";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { listByName, listByNewest, search } from "./order-groups";

/** All groups and chats by what is newest in them, or one of both kinds by name. */
export class ChatsAndGroupsController extends Controller {
  private readonly groups = inject(GroupCacheService);
  private readonly newest = inject(NewestEntriesService);
  private readonly system = inject(AppSystemService);
  private readonly tenant = inject(TenantConfigurationService);

  searchInput = "";
  listViewActive = false;
  kind: "groups" | "chats" = "groups";
  private stopFollowing?: () => void;

  override beforeEnter(): void {
    this.searchInput = "";
    this.stopFollowing = this.newest.follow();
    inject(BadgeCacheService).reload();
  }

  override beforeLeave(): void {
    this.stopFollowing?.();
  }

  get state() {
    return this.groups.groupsLoadingState;
  }

  get list(): GroupWrapper[] {
    const shown = this.groups.getGroupWrappers();
    const list = this.listViewActive
      ? listByName(shown.filter(({ group }) => Boolean(group.rapid) === (this.kind === "chats")))
      : listByNewest(shown);
    return search(list, this.searchInput);
  }

  /** Whether somebody who types a name also finds people with whom there is no chat yet. */
  get findsPeople(): boolean {
    const { userDirectoryEnabled, showUserDirectoryProtection } = this.tenant.getTenantProperties();
    const isAllowed = this.system.isProtectedButAllowedForCurrentUser(showUserDirectoryProtection);
    return Boolean(userDirectoryEnabled && isAllowed && this.searchInput && !this.listViewActive);
  }

  get mayStartChat(): boolean {
    const company = this.tenant.getTenantProperties();
    const { createRapidGroupProtection, createGroupProtection } = company;
    const isAllowed = this.system.isProtectedButAllowedForCurrentUser.bind(this.system);
    return Boolean(
      (company.rapidGroupEnabled && isAllowed(createRapidGroupProtection)) ||
      (company.groupEnabled && isAllowed(createGroupProtection)),
    );
  }

  async startChat(): Promise<void> {
    const chosen = await inject(VlModalService).showAddUsersAndUserGroupsFromBottom({
      titleKey: "common.label.start_chat",
      disableNextStepButtonIfEmptyList: true,
    });
    if (!chosen?.users.length) return;
    const chat = await inject(GroupChangesService)
      .startDirectMessage(chosen.users.map(({ userId }) => userId))
      .catch(() => undefined);
    if (chat) this.open(chat.group.id);
  }

  reload(): void {
    this.groups.reload();
    void this.newest.refresh();
  }

  open(groupId: string): void {
    this.searchInput = "";
    void inject(NavigationService).navigateToGroup(groupId);
  }
}
