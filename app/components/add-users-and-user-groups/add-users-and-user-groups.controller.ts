import { t, type TextKey } from "@/base/language/texts";
import { LatestQuestion } from "@/base/requests/latest-question";
import { UserService } from "@/base/session/user.service";
import { AppSystemService } from "@/base/tenant/app-system.service";
import { AppInvitationService } from "@/common/registration/app-invitation.service";
import { makeKnown } from "@/common/users/listed-users";
import type { Restriction } from "@/common/users/restriction";
import { UserCacheService } from "@/common/users/user-cache.service";
import {
  type NamedUserGroup,
  UserGroupCacheService,
} from "@/common/users/user-group-cache.service";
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
  /**
   * Does what they are chosen for, and answers whether it is done; if not, the person has been told why.
   * Until it is, they stay chosen: one press tries again.
   */
  use?: (chosen: Restriction) => Promise<boolean>;
}

/** Lets somebody choose people and user groups for something. */
export class AddUsersAndUserGroupsController extends DialogController<
  AddUsersAndUserGroupsParameters,
  Restriction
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
  isInUse = false;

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
    return this.selection.hasNew && !this.isInUse;
  }

  async done(): Promise<void> {
    if (this.isInUse) return;
    const { userIds, userGroupIds } = this.selection;
    const chosen = { userIds: [...userIds], userGroupIds: [...userGroupIds] };
    if (this.context) rememberAdded(this.context, chosen);
    const { use = async () => true } = this.parameters;
    this.isInUse = true;
    try {
      if (await use(chosen)) this.closeModal(chosen);
    } finally {
      this.isInUse = false;
    }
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
