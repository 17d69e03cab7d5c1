import { watch } from "vue";
import { t } from "@/base/language/texts";
import { isEqual } from "@/base/utils/is-equal";
import { without } from "@/base/utils/without";
import { mergeMembers, withRole } from "@/common/groups/edit-members";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { GroupChangesService } from "@/common/groups/group-changes.service";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { type MemberRole, type Members, membersOf } from "@/common/groups/member-roles";
import type { Restriction } from "@/common/users/restriction";
import { Live } from "@/live";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { VlPopupService } from "@/ui/popup/vl-popup.service";

interface Change {
  lay: (members: Members) => Members;
  isToSave: boolean;
  wasRepeated: boolean;
  /** Other owners have made it, and it was taken back here. */
  isOfOthers?: boolean;
}

/** Nobody sees what somebody else has saved, and takes it back, as fast as that. */
const SETTLED_AFTER = 2000;

/** Who is in a group, and what its owners change about that. Every change is saved at once. */
export class GroupMembers extends Live {
  /** What the back end does not know yet, or may forget: see `keep`. */
  private changes: Change[] = [];
  private saving?: Promise<boolean>;

  constructor(private readonly wrapper: GroupWrapper) {
    super();
  }

  get all(): Members {
    return this.changes.reduce((members, { lay }) => lay(members), membersOf(this.wrapper.group));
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
  move(userId: string, role: MemberRole): Promise<boolean> {
    const { userIds, userGroupIds } = this.all[role];
    return this.set(role, { userIds: [...userIds, userId], userGroupIds });
  }

  /**
   * Saves what differs, and not the lists: meanwhile, somebody else may change them too. Answers whether it has;
   * if not, the person has been told why.
   */
  async set(role: MemberRole, { userIds, userGroupIds }: Restriction): Promise<boolean> {
    const before = this.all;
    // An owner stays one until another owner says otherwise.
    const owners = this.mayChangeOwners ? [] : before.ownerRestriction.userIds;
    const after = withRole(before, role, { userIds: without(userIds, owners), userGroupIds });
    if (this.lacksOwner(after)) {
      await this.explainOwners();
      return false;
    }
    const lay = (members: Members) => mergeMembers(before, after, members);
    this.changes.push({ lay, isToSave: true, wasRepeated: false });
    const isSaved = await this.saveAll();
    if (isSaved) inject(NotificationFactory).success();
    return isSaved;
  }

  /**
   * For when the record has come anew. Two owners who save in the same moment undo each other, for the
   * back end keeps the lists of the later one: what it has forgotten at once is saved a second time.
   */
  keep(): void {
    if (this.saving || isEqual(this.all, membersOf(this.wrapper.group))) return;
    for (const change of this.changes) {
      change.isToSave = !change.wasRepeated;
      change.wasRepeated = true;
    }
    if (this.isSaveDue) void this.saveAll();
  }

  /** One save at a time, for two answers could undo each other. Who is saving takes the others along. */
  private saveAll(): Promise<boolean> {
    this.saving ??= this.saveWhileDue();
    return this.saving;
  }

  private async saveWhileDue(): Promise<boolean> {
    try {
      do await this.save();
      while (this.isSaveDue);
      return true;
    } catch {
      // Why, the person has been told. The list shows again what is saved: perhaps only the answer was lost.
      this.changes = [];
      const { id } = this.wrapper.group;
      inject(GroupCacheService)
        .getOrLoadGroupWrapper(id, true)
        .catch(() => undefined);
      return false;
    } finally {
      this.saving = undefined;
    }
  }

  private get isSaveDue(): boolean {
    return this.changes.some(({ isToSave }) => isToSave);
  }

  private async save(): Promise<void> {
    const { id } = this.wrapper.group;
    // Another owner may have changed the lists since they came. Without an answer, nothing is saved over that.
    const present = await inject(ServerErrorService).told(
      "GroupMembers: Error loading the members to change",
      inject(GroupCacheService).getOrLoadGroupWrapper(id, true),
    );
    if (!present) throw new Error("The group is gone, and its page with it");
    const sent = [...this.changes];
    const { ownerRestriction, ...others } = this.all;
    if (this.lacksOwner({ ownerRestriction, ...others })) {
      void this.explainOwners();
      throw new Error("Nobody would own the group");
    }
    // Another owner may have taken that right from the person since.
    const areOwnersSame = isEqual(ownerRestriction, present.group.ownerRestriction);
    if (areOwnersSame ? !this.mayChangeMembers : !this.mayChangeOwners) {
      this.explainRefusal();
      throw new Error("The person may not change the members any more");
    }
    const members = this.mayChangeOwners ? { ...others, ownerRestriction } : others;
    await this.keepOthers(() => inject(GroupChangesService).updateRestrictions(id, members));
    for (const change of sent) change.isToSave = false;
    // They may change their minds: what they had saved before is not laid over that.
    this.changes = this.changes.filter((change) => !change.isOfOthers || !sent.includes(change));
    setTimeout(() => {
      this.changes = this.changes.filter((change) => change.isToSave || !sent.includes(change));
    }, SETTLED_AFTER);
  }

  /** A save takes back what other owners have saved while it was on its way: that is to be saved again. */
  private async keepOthers(save: () => Promise<unknown>): Promise<void> {
    const before = membersOf(this.wrapper.group);
    let latest = before;
    const stop = watch(
      () => this.wrapper.group,
      (_group, former) => (latest = membersOf(former)),
      { flush: "sync" },
    );
    await save().finally(stop);
    const lay = (members: Members) => mergeMembers(before, latest, members);
    const saved = membersOf(this.wrapper.group);
    if (isEqual(lay(saved), saved)) return;
    this.changes.push({ lay, isToSave: true, wasRepeated: true, isOfOthers: true });
  }

  private lacksOwner({ ownerRestriction }: Members): boolean {
    const { userIds, userGroupIds } = ownerRestriction;
    return !this.wrapper.group.managed && userIds.length + userGroupIds.length === 0;
  }

  private explainRefusal(): void {
    void inject(NotificationFactory).error(
      t("common.servererror.notification.body.status_403"),
      t("common.servererror.notification.title.status_403"),
    );
  }

  private async explainOwners(): Promise<void> {
    await inject(VlPopupService).alert(
      t("members.notification.title.at_least_one_group_owner_is_required"),
      t("members.notification.body.at_least_one_group_owner_is_required"),
      t("common.button.ok_got_it"),
    );
  }
}
