import { t, type TextKey } from "@/base/language/texts";
import { UserService } from "@/base/session/user.service";
import { UserCacheService } from "@/common/users/user-cache.service";
import { Live } from "@/live";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";

/** Whom the opener has already, and who may not be chosen. */
export interface SelectionRules {
  alreadyIncludedUserIds?: string[];
  alreadyIncludedUserGroupIds?: string[];
  /** The opener wants a new list, and not what is added to the old one: that can be taken back here. */
  showAlreadyIncludedUserIdsAndUserGroupIdsInInvitedList?: boolean;
  /** Says that somebody is there already, by `userDisplayName`. */
  alreadyInUserListKey?: TextKey;
  /** User groups don't count. */
  maxNewMembersCount?: number;
  maxNewMembersCountReachedMessage?: string;
  canInviteHimself?: boolean;
}

/** The people and user groups that are chosen, in the order in which they were. */
export class Selection extends Live {
  private readonly users = inject(UserCacheService);
  private readonly notifications = inject(NotificationFactory);
  private readonly ownId = inject(UserService).getUserId();

  userIds: string[];
  userGroupIds: string[];
  /** What a screen reader says after a change. */
  lastChange = "";
  private readonly included: { userIds: string[]; userGroupIds: string[] };
  private readonly atFirst: { userIds: string[]; userGroupIds: string[] };

  constructor(private readonly rules: SelectionRules) {
    super();
    const { alreadyIncludedUserIds = [], alreadyIncludedUserGroupIds = [] } = rules;
    const nobody = { userIds: [], userGroupIds: [] };
    const given = { userIds: alreadyIncludedUserIds, userGroupIds: alreadyIncludedUserGroupIds };
    const isNewList = rules.showAlreadyIncludedUserIdsAndUserGroupIdsInInvitedList;
    this.included = isNewList ? nobody : given;
    this.atFirst = isNewList ? given : nobody;
    this.userIds = [...this.atFirst.userIds];
    this.userGroupIds = [...this.atFirst.userGroupIds];
  }

  get count(): number {
    return this.userIds.length + this.userGroupIds.length;
  }

  get hasNew(): boolean {
    return (
      this.userIds.some((id) => !this.atFirst.userIds.includes(id)) ||
      this.userGroupIds.some((id) => !this.atFirst.userGroupIds.includes(id))
    );
  }

  isUserIncluded(userId: string): boolean {
    return this.included.userIds.includes(userId);
  }

  isUserGroupIncluded(userGroupId: string): boolean {
    return this.included.userGroupIds.includes(userGroupId);
  }

  /** A second tap takes the choice back. Who cannot be chosen is not, and the person is told why. */
  toggleUser(userId: string): void {
    const { alreadyInUserListKey: includedKey } = this.rules;
    if (this.userIds.includes(userId)) {
      this.userIds = this.userIds.filter((id) => id !== userId);
      this.announce(this.nameOf(userId), "common.label.removed-user");
    } else if (this.isHimself(userId)) {
      this.notifications.info(t("addmembers.notification.info.you_cannot_invite_yourself"));
    } else if (this.isUserIncluded(userId)) {
      const userDisplayName = this.nameOf(userId);
      if (includedKey) this.notifications.info(t(includedKey, { userDisplayName }));
    } else this.addUser(userId);
  }

  toggleUserGroup(userGroupId: string, name: string): void {
    if (this.userGroupIds.includes(userGroupId)) {
      this.userGroupIds = this.userGroupIds.filter((id) => id !== userGroupId);
      this.announce(name, "common.label.removed-user");
    } else if (this.isUserGroupIncluded(userGroupId)) {
      this.notifications.info(t("addmembers.notification.user_group_already_in_list"));
    } else {
      this.userGroupIds.push(userGroupId);
      this.announce(name, "common.label.added-user");
    }
  }

  /** Those who can be chosen, as far as there is room. */
  addUsers(userIds: readonly string[]): void {
    const chosen = new Set(this.userIds);
    for (const id of userIds) {
      if (chosen.has(id) || this.isHimself(id) || this.isUserIncluded(id)) continue;
      if (!this.addUser(id)) return;
    }
  }

  private isHimself(userId: string): boolean {
    return !this.rules.canInviteHimself && userId === this.ownId;
  }

  private addUser(userId: string): boolean {
    const { maxNewMembersCount = Infinity, maxNewMembersCountReachedMessage = "" } = this.rules;
    if (this.userIds.length >= maxNewMembersCount) {
      this.notifications.info(maxNewMembersCountReachedMessage);
      return false;
    }
    this.userIds.push(userId);
    this.announce(this.nameOf(userId), "common.label.added-user");
    return true;
  }

  private nameOf(userId: string): string {
    return this.users.getCachedUser(userId).smallProfile.userDisplayName;
  }

  private announce(name: string, change: TextKey): void {
    this.lastChange = `${name} ${t(change)}`;
  }
}
