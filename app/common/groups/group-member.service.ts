/*
 * Runs the two dialogs in which people are chosen for a new chat or group. Each dialog gets a
 * `use` callback that does the creating while the dialog is still waiting, and that answers
 * whether it worked. The result travels out through a local variable that the callback sets, and
 * only when it is there does the app navigate. Both ways share `tried`, which shows a spinner and
 * turns a failure into undefined.
 */
import { t } from "@/base/language/texts";
import { AppSystemService } from "@/base/tenant/app-system.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import type { NewGroup } from "./group";
import { GroupCacheService } from "./group-cache.service";
import { GroupChangesService } from "./group-changes.service";
import { mayCreateChats, mayCreateGroups } from "./group-rights";
import type { GroupWrapper } from "./group-wrapper";

/** What both ways of choosing have in common. */
const CHOICE = {
  alreadyInUserListKey: "addmembers.notification.info.user_is_already_member",
  contextForRecentlyAddedUsersAndUserGroupsList: "add-group-members",
} as const;

/** Lets people choose who belongs to a group or chat that does not exist yet, and opens it. */
export class GroupMemberService {
  private readonly modals = inject(VlModalService);
  private readonly changes = inject(GroupChangesService);
  private readonly navigation = inject(NavigationService);
  private readonly notifications = inject(NotificationFactory);

  /** Where only groups may be created, it is one. */
  async selectMembersAndStartDirectMessage(): Promise<void> {
    // Chats come first: with both rights, the dialog for a chat opens and offers groups through
    // `createGroupsEnabled`. With neither right, nothing happens.
    if (mayCreateChats()) await this.startChat();
    else if (mayCreateGroups()) await this.modals.showCreateGroup();
  }

  /** Answers nothing when the choice was dismissed. */
  async selectMembersAndCreateGroup(
    group: NewGroup,
    picture?: Blob,
  ): Promise<"success" | undefined> {
    // Set inside the callback below, because the dialog answers the chosen people and not the
    // group.
    let created: GroupWrapper | undefined;
    const chosen = await this.modals.showAddUsersAndUserGroupsFromRight({
      ...CHOICE,
      titleKey: "addmembers.navbar.label.add_members",
      nextStepButtonKeyIfEmptyList: "common.button.skip",
      nextStepButtonKeyIfNotEmptyList: "common.button.invite",
      showBackInsteadOfCancelButton: true,
      currentUserMayInviteOtherNotRegisteredUsers: inject(AppSystemService).mayInvite(),
      vlIsNarrowInsetModal: false,
      use: async (readerRestriction) => {
        // A copy with the chosen readers is sent, so the caller's `group` stays as it was and can
        // be used for another choice.
        created = await this.tried(() =>
          this.changes.create({ ...group, readerRestriction }, picture),
        );
        // False tells the dialog that nothing was created.
        return Boolean(created);
      },
    });
    if (!chosen || !created) return undefined;
    // People and user groups count together, so one user group and no single person still gives
    // the text about invited members.
    this.notifications.success(
      chosen.userIds.length + chosen.userGroupIds.length > 0
        ? t("addmembers.notification.body.group_created_members_invited_success")
        : t("addmembers.notification.body.group_created_no_members_invited_success"),
    );
    await this.navigation.navigateToGroup(created.group.id);
    return "success";
  }

  private async startChat(): Promise<void> {
    const { maxMembersInRapidGroup } = inject(TenantConfigurationService).getTenantProperties();
    // Turns null into undefined. Without a limit, `maxNewMembersCount` is undefined too; with a
    // limit of 5 it is 4.
    const most = maxMembersInRapidGroup ?? undefined;
    // Stays undefined when the dialog is dismissed or the creation fails, and then nothing is
    // opened.
    let chatId: string | undefined;
    await this.modals.showAddUsersAndUserGroupsFromBottom({
      ...CHOICE,
      titleKey: "common.label.start_chat",
      nextStepButtonKeyIfEmptyList: "common.button.start",
      nextStepButtonKeyIfNotEmptyList: "common.button.start",
      disableNextStepButtonIfEmptyList: true,
      createGroupsEnabled: mayCreateGroups(),
      // The person is in it, too.
      maxNewMembersCount: most && most - 1,
      maxNewMembersCountReachedMessage: t(
        "addmembers.notification.info.no_more_members_in_rapid_group_allowed",
        { maxMembersInRapidGroup: most ?? 0 },
      ),
      use: async ({ userIds }) => {
        // Only a single person can lead to an existing chat. With two or more chosen, a new one is
        // always requested here.
        const known = userIds.length === 1 ? chatWith(userIds[0]!) : undefined;
        const begin = () => this.changes.startDirectMessage(userIds, true);
        // A known chat skips the request and the spinner. After a failure `tried` gives undefined,
        // so the callback answers false.
        chatId = known ?? (await this.tried(begin))?.group.id;
        return Boolean(chatId);
      },
    });
    if (chatId) await this.navigation.navigateToGroup(chatId);
  }

  /** Answers nothing after a failure, of which the person has been told. */
  private async tried(work: () => Promise<GroupWrapper>): Promise<GroupWrapper | undefined> {
    this.notifications.showWithSpinner();
    // The `await` matters: without it a rejected promise would leave this method uncaught, and the
    // spinner would be hidden before the work is done.
    try {
      return await work();
    } catch {
      return undefined;
    } finally {
      this.notifications.hide();
    }
  }
}

/** The id of the chat that the person has with somebody, and nobody else. */
function chatWith(userId: string): string | undefined {
  // Two owners, one of them the chosen person, make the match: with me and tom it fits, with me,
  // tom and mai it does not. Groups are left out even if they have two owners.
  const chat = inject(GroupCacheService)
    .getGroupWrappers()
    .find(({ group: { rapid, ownerRestriction } }) => {
      return (
        rapid && ownerRestriction.userIds.length === 2 && ownerRestriction.userIds.includes(userId)
      );
    });
  return chat?.group.id;
}
