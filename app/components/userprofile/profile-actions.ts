/*
 * Decides what the viewer may do about a person and carries it out. Three helpers list the
 * general, role and lifecycle actions, each with its condition and the function to run;
 * profileActions then keeps what is offered and drops empty groups. Conditions are worked out when
 * the list is built, so a changed user or right shows only after another call. The changes
 * themselves go to AccountChangesService, while editing is left to the callback of the caller.
 */
import {
  mdiAccountCancelOutline,
  mdiAccountCheckOutline,
  mdiAccountLockOpenOutline,
  mdiAccountLockOutline,
  mdiAccountRemoveOutline,
  mdiAccountStarOutline,
  mdiAlertCircleOutline,
  mdiLinkVariant,
  mdiPencilOutline,
  mdiPrinterOutline,
  mdiSend,
  mdiShieldAccountOutline,
} from "@quasar/extras/mdi-v7";
import { t, type TextKey } from "@/base/language/texts";
import { UserService } from "@/base/session/user.service";
import { AppSystemService } from "@/base/tenant/app-system.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { printPageOrModal } from "@/base/utils/print";
import { SendEmailService } from "@/common/support/send-email.service";
import { AccountChangesService } from "@/common/users/account-changes.service";
import type { User } from "@/common/users/user";
import { generateUserDisplayName } from "@/common/users/user-wrapper";
import { Config } from "@/config";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { getWebBaseUrl } from "@/ui/links/app-links";
import { copyTextToClipboard } from "@/ui/notification/clipboard";
import { VlPopupService } from "@/ui/popup/vl-popup.service";

/**
 * One entry of the menu. Within the helpers it can be an entry that is not offered; profileActions
 * filters those out.
 */
interface ProfileAction {
  text: TextKey;
  icon: string;
  isOffered: boolean;
  /** Takes something away. */
  isDestructive?: boolean;
  /**
   * Some actions return a promise and others nothing, so a caller cannot count on a result.
   */
  run: () => unknown;
}

/**
 * As returned by profileActions, a group has at least one action.
 */
export interface ActionGroup {
  title: TextKey;
  actions: ProfileAction[];
}

/**
 * One's own profile needs no further right; for others the named tenant property is handed to
 * mayManage. UserProfileController asks this function too, so its mayEdit agrees with the action
 * in the menu.
 */
export function mayEditProfile({ id }: User): boolean {
  return (
    id === inject(UserService).getUserId() ||
    inject(AppSystemService).mayManage("editUserProfileSuperiorEnabled")
  );
}

/** What the signed-in person may do about somebody. */
export function profileActions(user: User, edit: () => void): ActionGroup[] {
  // Decided once for the three groups. On one's own profile the roles and the lifecycle stay
  // empty, so nobody changes their own role or is offered the lifecycle actions here.
  const isOwn = user.id === inject(UserService).getUserId();
  const groups: ActionGroup[] = [
    { title: "common.label.general", actions: generalActions(user, isOwn, edit) },
    { title: "userprofile.label.roles", actions: isOwn ? [] : roleActions(user) },
    { title: "userprofile.label.lifecycle", actions: isOwn ? [] : lifecycleActions(user) },
  ];
  // Actions are filtered before groups, because a group may become empty only by that. A member
  // who looks at somebody else in a company without special settings keeps just the general group,
  // with the link and printing.
  return groups
    .map(({ title, actions }) => ({ title, actions: actions.filter((one) => one.isOffered) }))
    .filter(({ actions }) => actions.length > 0);
}

/**
 * Lists what does not depend on managing roles or accounts. Blocking asks whether the company has
 * enabled it, but unblocking asks only whether there is a block, so a block can still be lifted
 * after the company has turned blocking off.
 */
function generalActions(user: User, isOwn: boolean, edit: () => void): ProfileAction[] {
  const { id, state, invitationSent, blockedByMe } = user;
  const accounts = inject(AccountChangesService);
  // The default keeps the condition for blocking a boolean when the property is not set. Reporting
  // needs both its switch and a support address, and since the address is a string, that condition
  // is converted with Boolean.
  const {
    blockingUserEnabled = false,
    reportUserEnabled,
    supportEmail,
  } = inject(TenantConfigurationService).getTenantProperties();
  return [
    {
      text: "common.label.show_invitation_code",
      icon: mdiSend,
      isOffered: state === "INVITED" && invitationSent && inject(UserService).hasRoleAdmin(),
      run: () => showSignUpInstruction(id),
    },
    {
      text: "common.label.edit_profile",
      icon: mdiPencilOutline,
      isOffered: mayEditProfile(user),
      run: edit,
    },
    {
      text: "userprofile.button.copy_user_profile_link",
      icon: mdiLinkVariant,
      isOffered: true,
      // For the id "u1" the copied link ends in "/user-profile?userId=u1".
      run: () => copyTextToClipboard(`${getWebBaseUrl()}/user-profile?userId=${id}`),
    },
    {
      text: "userprofile.button.print_user_profile",
      icon: mdiPrinterOutline,
      isOffered: Config.IsBuildTargetBrowser,
      run: () => printPageOrModal(),
    },
    {
      text: "report-content.label.report_user",
      icon: mdiAlertCircleOutline,
      isOffered: !isOwn && Boolean(reportUserEnabled && supportEmail),
      isDestructive: true,
      run: () => reportUser(user),
    },
    {
      text: "report-content.label.block_user",
      icon: mdiAccountCancelOutline,
      isOffered: !isOwn && !blockedByMe && blockingUserEnabled,
      isDestructive: true,
      run: () => accounts.blockUser(id),
    },
    {
      text: "report-content.label.unblock_user",
      icon: mdiAccountCheckOutline,
      isOffered: blockedByMe,
      isDestructive: true,
      run: () => accounts.unblockUser(id),
    },
    {
      text: "editprofile.label.delete_your_account",
      icon: mdiAccountRemoveOutline,
      isOffered: isOwn,
      isDestructive: true,
      run: () => accounts.deactivateUser(id),
    },
  ];
}

/** For handing the code to somebody who is still to register. */
export function showSignUpInstruction(userId: string): void {
  void inject(VlModalService).showInviteeSignUpInstructions({ userId });
}

/** The person writes the reason into a mail, and sends it. */
async function reportUser(user: User): Promise<void> {
  // Nothing is prepared until the person has confirmed; declining ends the report without a mail.
  const isConfirmed = await inject(VlPopupService).confirm(
    t("report-content.popup.title.report_user"),
    t("report-content.popup.body.report_user"),
    t("common.button.yes_report"),
  );
  if (!isConfirmed) return;
  const userName = generateUserDisplayName(user, "last-first");
  // The id goes along with the name, because two people can share a name but the id tells which
  // account is meant.
  inject(SendEmailService).sendEmail(
    t("report-content.email.title.report_user"),
    t("report-content.email.body.report_user", { userName, userId: user.id }),
  );
}

/**
 * Adding and removing a role have opposite conditions, so at most one of the two is offered. The
 * two roles are independent of each other: an administrator who is not a superior can still be
 * made one.
 */
function roleActions({ id, admin, superior }: User): ProfileAction[] {
  const accounts = inject(AccountChangesService);
  const viewer = inject(UserService);
  // The administrator role is handled by administrators only, the superior role by superiors as
  // well. A superior who looks at a plain user is therefore offered one role action, adding the
  // superior role.
  const isAdmin = viewer.hasRoleAdmin();
  const isAdminOrSuperior = viewer.hasRoleAdminOrSuperior();
  return [
    {
      text: "userprofile.button.add_role_app_admin",
      icon: mdiShieldAccountOutline,
      isOffered: isAdmin && !admin,
      run: () => accounts.addRoleAppAdmin(id),
    },
    {
      text: "userprofile.button.remove_role_app_admin",
      icon: mdiShieldAccountOutline,
      isOffered: isAdmin && admin,
      isDestructive: true,
      run: () => accounts.removeRoleAppAdmin(id),
    },
    {
      text: "userprofile.button.add_role_app_superior",
      icon: mdiAccountStarOutline,
      isOffered: isAdminOrSuperior && !superior,
      run: () => accounts.addRoleAppSuperior(id),
    },
    {
      text: "userprofile.button.remove_role_app_superior",
      icon: mdiAccountStarOutline,
      isOffered: isAdminOrSuperior && superior,
      isDestructive: true,
      run: () => accounts.removeRoleAppSuperior(id),
    },
  ];
}

/**
 * One right covers both switching an account off and on, and enabled picks which of the two is
 * offered. Deleting has a property of its own and does not depend on enabled, so an administrator
 * is offered activating and deleting for a disabled account.
 */
function lifecycleActions({ id, enabled }: User): ProfileAction[] {
  const accounts = inject(AccountChangesService);
  const system = inject(AppSystemService);
  // The tests show how this works out: an administrator passes without the property being set, a
  // superior only when it is.
  const mayDeactivate = system.mayManage("deactivateUserSuperiorEnabled");
  return [
    {
      text: "userprofile.asbutton.deactivate_user",
      icon: mdiAccountLockOutline,
      isOffered: mayDeactivate && enabled,
      isDestructive: true,
      run: () => accounts.deactivateUser(id),
    },
    {
      text: "userprofile.asbutton.activate_user",
      icon: mdiAccountLockOpenOutline,
      isOffered: mayDeactivate && !enabled,
      run: () => accounts.activateUser(id),
    },
    {
      text: "userprofile.asbutton.delete_user",
      icon: mdiAccountRemoveOutline,
      isOffered: system.mayManage("deleteUserSuperiorEnabled"),
      isDestructive: true,
      run: () => accounts.deleteUser(id),
    },
  ];
}
