import { t } from "@/base/language/texts";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import type { NewGroup } from "./group";
import { GroupChangesService } from "./group-changes.service";

/** Lets people choose who belongs to a group or chat that does not exist yet. */
export class GroupMemberService {
  /** Creates the group with whoever is chosen, and opens it. Answers nothing when the choice was dismissed. */
  async selectMembersAndCreateGroup(
    group: NewGroup,
    picture?: Blob,
  ): Promise<"success" | undefined> {
    const chosen = await inject(VlModalService).showAddUsersAndUserGroupsFromRight({
      alreadyIncludedUserIds: [],
    });
    if (!chosen) return undefined;
    const readerRestriction = { userIds: chosen.userIds, userGroupIds: [] };
    const changes = inject(GroupChangesService);
    const created = await changes.create({ ...group, readerRestriction }, picture);
    inject(NotificationFactory).success(
      chosen.userIds.length > 0
        ? t("addmembers.notification.body.group_created_members_invited_success")
        : t("addmembers.notification.body.group_created_no_members_invited_success"),
    );
    await inject(NavigationService).navigateToGroup(created.group.id);
    return "success";
  }
}
