import { t } from "@/base/language/texts";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { GroupChangesService } from "@/common/groups/group-changes.service";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { type MemberRole, type Members, membersOf } from "@/common/groups/member-roles";
import type { Restriction } from "@/common/users/restriction";
import { Live } from "@/live";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { VlPopupService } from "@/ui/popup/vl-popup.service";

type Change = (members: Members) => Members;

/** Who is in a group, and what its owners change about that. Every change is saved at once. */
export class GroupMembers extends Live {
  /** What the back end does not know yet. */
  private unsaved: Change[] = [];
  private isSaving = false;

  constructor(private readonly wrapper: GroupWrapper) {
    super();
  }

  get all(): Members {
    return this.unsaved.reduce((members, change) => change(members), membersOf(this.wrapper.group));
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
  move(userId: string, role: MemberRole): Promise<void> {
    const { userIds, userGroupIds } = this.all[role];
    return this.set(role, { userIds: [...userIds, userId], userGroupIds });
  }

  /** Saves what differs, and not the lists: meanwhile, somebody else may change them too. */
  set(role: MemberRole, { userIds, userGroupIds }: Restriction): Promise<void> {
    const { [role]: before, ownerRestriction } = this.all;
    const users = difference(before.userIds, userIds);
    const userGroups = difference(before.userGroupIds, userGroupIds);
    // An owner stays one until another owner says otherwise.
    const added = this.mayChangeOwners
      ? users.added
      : without(users.added, ownerRestriction.userIds);
    return this.change((members) => {
      const others = (restriction: Restriction): Restriction => ({
        userIds: without(restriction.userIds, added),
        userGroupIds: restriction.userGroupIds,
      });
      return {
        readerRestriction: others(members.readerRestriction),
        authorRestriction: others(members.authorRestriction),
        ownerRestriction: others(members.ownerRestriction),
        [role]: {
          userIds: apply(members[role].userIds, { ...users, added }),
          userGroupIds: apply(members[role].userGroupIds, userGroups),
        },
      };
    });
  }

  private async change(change: Change): Promise<void> {
    if (this.lacksOwner(change(this.all))) return this.explainOwners();
    this.unsaved.push(change);
    // Who is saving takes it along: two answers at once could undo each other.
    if (this.isSaving) return;
    this.isSaving = true;
    try {
      while (this.unsaved.length > 0) await this.save();
      inject(NotificationFactory).success();
    } catch {
      // Why, the person has been told. The list shows again what is saved.
    } finally {
      this.unsaved = [];
      this.isSaving = false;
    }
  }

  private async save(): Promise<void> {
    const { id } = this.wrapper.group;
    // Another owner may have changed the lists since they came.
    const known = await inject(GroupCacheService)
      .getOrLoadGroupWrapper(id, true)
      .catch(() => this.wrapper);
    if (!known) throw new Error("The group is gone, and its page with it");
    const { length } = this.unsaved;
    const { ownerRestriction, ...others } = this.all;
    if (this.lacksOwner({ ownerRestriction, ...others })) {
      void this.explainOwners();
      throw new Error("Nobody would own the group");
    }
    await inject(GroupChangesService).updateRestrictions(
      id,
      this.mayChangeOwners ? { ...others, ownerRestriction } : others,
    );
    this.unsaved.splice(0, length);
  }

  private lacksOwner({ ownerRestriction }: Members): boolean {
    const { userIds, userGroupIds } = ownerRestriction;
    return !this.wrapper.group.managed && userIds.length + userGroupIds.length === 0;
  }

  private async explainOwners(): Promise<void> {
    await inject(VlPopupService).alert(
      t("members.notification.title.at_least_one_group_owner_is_required"),
      t("members.notification.body.at_least_one_group_owner_is_required"),
      t("common.button.ok_got_it"),
    );
  }
}

const without = (ids: string[], others: string[]) => ids.filter((id) => !others.includes(id));

const difference = (before: string[], after: string[]) => ({
  added: without(after, before),
  removed: without(before, after),
});

const apply = (ids: string[], { added, removed }: ReturnType<typeof difference>) => [
  ...without(ids, [...removed, ...added]),
  ...added,
];
