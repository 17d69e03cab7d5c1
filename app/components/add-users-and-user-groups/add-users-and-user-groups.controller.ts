import { t, type TextKey } from "@/base/language/texts";
import { LatestQuestion } from "@/base/requests/latest-question";
import { UserService } from "@/base/session/user.service";
import { AppSystemService } from "@/base/tenant/app-system.service";
import { AppInvitationService } from "@/common/registration/app-invitation.service";
import { makeKnown } from "@/common/users/listed-users";
import { UserCacheService } from "@/common/users/user-cache.service";
import type { UserGroup } from "@/common/users/user-group";
import {
  type NamedUserGroup,
  UserGroupCacheService,
} from "@/common/users/user-group-cache.service";
import type { UserWrapper } from "@/common/users/user-wrapper";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { PeopleFinder } from "./people-finder";
import { recentlyAddedFor, rememberAdded } from "./recently-added";
import { Selection, type SelectionRules } from "./selection";
import { withoutPhoneLinks } from "./without-phone-links";

interface AddUsersAndUserGroupsParameters extends SelectionRules {
  titleKey?: TextKey;
  /** Offers user groups beside people. */
  selectUserGroupsEnabled?: boolean;
  /** Offers to create a group in place of what the dialog was opened for. */
  createGroupsEnabled?: boolean;
  /** Offers to invite somebody who has no account yet. */
  currentUserMayInviteOtherNotRegisteredUsers?: boolean;
  /** The dialog is one of several steps. */
  showBackInsteadOfCancelButton?: boolean;
  disableNextStepButtonIfEmptyList?: boolean;
  nextStepButtonKeyIfEmptyList?: TextKey;
  nextStepButtonKeyIfNotEmptyList?: TextKey;
  /** What people are chosen for: whoever was chosen for the same lately stands at the top. */
  contextForRecentlyAddedUsersAndUserGroupsList?: string;
  vlIsNarrowInsetModal?: boolean;
}

/** Somebody who was chosen. */
export interface Invitee {
  userId: string;
  firstname?: string;
  lastname?: string;
  userDisplayName: string;
  userWrapper: UserWrapper;
}

interface AddUsersAndUserGroupsResult {
  users: Invitee[];
  userGroups: UserGroup[];
}

/** Lets somebody choose people and user groups for something. */
export class AddUsersAndUserGroupsController extends DialogController<
  AddUsersAndUserGroupsParameters,
  AddUsersAndUserGroupsResult
> {
  private readonly users = inject(UserCacheService);
  private readonly userGroupCache = inject(UserGroupCacheService);
  private readonly system = inject(AppSystemService);
  private readonly modals = inject(VlModalService);

  readonly options = this.parameters;
  readonly selection = new Selection(this.parameters);
  readonly people = new PeopleFinder();
  readonly loadingUserGroups = new LatestQuestion();
  private readonly context = this.parameters.contextForRecentlyAddedUsersAndUserGroupsList;
  private readonly recent = recentlyAddedFor(this.context);

  override beforeEnter(): void {
    this.untilEnd(withoutPhoneLinks());
    void this.people.loadAll();
    void this.loadUserGroups();
    // Who is chosen already, or was lately, may stand in no list.
    const mayBeUnknown = [...this.selection.userIds, ...this.recent.userIds];
    makeKnown(mayBeUnknown).catch(() => undefined);
  }

  override end(): void {
    this.people.end();
    this.loadingUserGroups.drop();
    super.end();
  }

  /** Nobody who was chosen before gets lost because the app does not know the user group yet. */
  get isBlocked(): boolean {
    const { disableNextStepButtonIfEmptyList } = this.parameters;
    const isEmpty = this.selection.count === 0;
    return (isEmpty && disableNextStepButtonIfEmptyList) || this.isUserGroupMissing;
  }

  /** Those that the typed text means. */
  get userGroups(): NamedUserGroup[] {
    // An advanced search asks only for people.
    if (this.people.isAdvanced) return [];
    const text = this.people.searchInput.toLowerCase();
    return this.allowedUserGroups.filter(({ userGroupDisplayName }) =>
      userGroupDisplayName.toLowerCase().includes(text),
    );
  }

  get chosenUserGroups(): NamedUserGroup[] {
    return this.findUserGroups(this.selection.userGroupIds);
  }

  get recentUserGroups(): NamedUserGroup[] {
    return this.findUserGroups(this.recent.userGroupIds);
  }

  get recentUserIds(): string[] {
    return this.recent.userIds.filter(
      (id) => this.users.isUserInCache(id) && !this.users.getCachedUser(id).smallProfile.deleted,
    );
  }

  override hasUnsavedChanges(): boolean {
    return this.selection.hasNew;
  }

  async done(): Promise<void> {
    const { userIds, userGroupIds } = this.selection;
    const chosen = { userIds: [...userIds], userGroupIds: [...userGroupIds] };
    const people = await Promise.all(chosen.userIds.map((id) => this.users.getUser(id)));
    if (this.context) rememberAdded(this.context, chosen);
    this.closeModal({ users: people.map(invitee), userGroups: this.chosenUserGroups });
  }

  async loadUserGroups(): Promise<void> {
    if (!this.parameters.selectUserGroupsEnabled) return;
    const groups = await this.loadingUserGroups.ask(() => this.userGroupCache.loadUserGroups());
    if (!groups || !this.isUserGroupMissing) return;
    void inject(NotificationFactory).error(
      t("addmembers.notification.body.no_permission_to_see_the_assigned_user_group"),
      t("addmembers.notification.title.no_permission_to_see_the_assigned_user_group"),
    );
    this.closeModal();
  }

  async createAndAddNewUnregisteredUser(): Promise<void> {
    const invited = await inject(AppInvitationService).inviteUser();
    if (invited) this.selection.addUsers([invited.user.id]);
  }

  get mayCreateUserGroup(): boolean {
    const { selectUserGroupsEnabled } = this.parameters;
    return Boolean(selectUserGroupsEnabled) && inject(UserService).hasRoleAdmin();
  }

  async createAndAddUserGroup(): Promise<void> {
    const created = await this.modals.showAddOrEditUserGroup({});
    const group = this.allowedUserGroups.find(({ id }) => id === created?.id);
    if (group) this.selection.toggleUserGroup(group.id, group.userGroupDisplayName);
  }

  async createGroup(): Promise<void> {
    this.closeModal();
    await this.modals.showCreateGroup();
  }

  private get isUserGroupMissing(): boolean {
    return this.chosenUserGroups.length < this.selection.userGroupIds.length;
  }

  private findUserGroups(ids: readonly string[]): NamedUserGroup[] {
    const groups = this.allowedUserGroups;
    return ids.flatMap((id) => groups.find((group) => group.id === id) ?? []);
  }

  private get allowedUserGroups(): NamedUserGroup[] {
    if (!this.parameters.selectUserGroupsEnabled) return [];
    return this.userGroupCache.userGroups.filter(({ readProtection }) =>
      this.system.isProtectedButAllowedForCurrentUser(readProtection),
    );
  }
}

function invitee(userWrapper: UserWrapper): Invitee {
  const { id: userId, firstname, lastname } = userWrapper.user;
  const { userDisplayName } = userWrapper.smallProfile;
  return { userId, firstname, lastname, userDisplayName, userWrapper };
}
