import { t } from "@/base/language/texts";
import { GroupChangesService } from "@/common/groups/group-changes.service";
import type { GroupRestrictions } from "@/common/groups/group-data.service";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import type { Restriction } from "@/common/users/restriction";
import { Live } from "@/live";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { VlPopupService } from "@/ui/popup/vl-popup.service";

type Members = Required<GroupRestrictions>;
export type MemberRole = keyof Members;

/** Who is in a group, and what its owners change about that. Every change is saved at once. */
export class GroupMembers extends Live {
  /** Shown until the back end has answered. */
  private changed?: Members;
  private isSaving = false;

  constructor(private readonly wrapper: GroupWrapper) {
    super();
  }

  get all(): Members {
    return this.changed ?? this.wrapper.group;
  }

  get mayChangeOwners(): boolean {
    return !this.wrapper.group.rapid && this.wrapper.isCurrentUserGroupOwner;
  }

  get mayChangeMembers(): boolean {
    const { group, isCurrentUserGroupAuthor } = this.wrapper;
    const isInviting = isCurrentUserGroupAuthor && group.options?.groupInvitationByAnyUser;
    return this.mayChangeOwners || Boolean(!group.rapid && isInviting);
  }

  mayChange(role: MemberRole): boolean {
    return role === "ownerRestriction" ? this.mayChangeOwners : this.mayChangeMembers;
  }

  /** Nobody has two roles: the new one takes the place of the old one. */
  move(userIds: readonly string[], role: MemberRole): Promise<void> {
    const members = this.without(userIds);
    members[role].userIds.push(...userIds);
    return this.change(members);
  }

  remove(userId: string): Promise<void> {
    return this.change(this.without([userId]));
  }

  removeUserGroup(userGroupId: string, role: MemberRole): Promise<void> {
    const members = this.without([]);
    members[role].userGroupIds = members[role].userGroupIds.filter((id) => id !== userGroupId);
    return this.change(members);
  }

  private without(userIds: readonly string[]): Members {
    const rest = (restriction: Restriction): Restriction => ({
      userIds: restriction.userIds.filter((id) => !userIds.includes(id)),
      userGroupIds: [...restriction.userGroupIds],
    });
    const { readerRestriction, authorRestriction, ownerRestriction } = this.all;
    return {
      readerRestriction: rest(readerRestriction),
      authorRestriction: rest(authorRestriction),
      ownerRestriction: rest(ownerRestriction),
    };
  }

  private async change(members: Members): Promise<void> {
    const { userIds, userGroupIds } = members.ownerRestriction;
    if (!this.wrapper.group.managed && userIds.length + userGroupIds.length === 0) {
      await inject(VlPopupService).alert(
        t("members.notification.title.at_least_one_group_owner_is_required"),
        t("members.notification.body.at_least_one_group_owner_is_required"),
        t("common.button.ok_got_it"),
      );
      return;
    }
    this.changed = members;
    // Who is saving takes it along: two answers at once could undo each other.
    if (!this.isSaving) await this.save();
  }

  private async save(): Promise<void> {
    const notifications = inject(NotificationFactory);
    const { mayChangeOwners } = this;
    this.isSaving = true;
    notifications.showWithSpinner();
    try {
      let sent: Members | undefined;
      while (sent !== this.changed) {
        sent = this.changed!;
        const { ownerRestriction, ...others } = sent;
        await inject(GroupChangesService).updateRestrictions(
          this.wrapper.group.id,
          mayChangeOwners ? { ...others, ownerRestriction } : others,
        );
      }
      notifications.hide();
      notifications.success();
    } catch {
      // Why, the person has been told. The list shows again what is saved.
      notifications.hide();
    } finally {
      this.changed = undefined;
      this.isSaving = false;
    }
  }
}
