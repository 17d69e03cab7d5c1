/*
 * Checks which actions profileActions offers to a member, a superior and an administrator, and in
 * which order. Each row names the viewer, what differs from a plain user and from plain tenant
 * properties, and the actions expected at the end of the list. The test provides the session and
 * the tenant, flattens the groups and compares the last parts of the text keys.
 */
import { expect, test } from "vitest";
import { UserService } from "@/base/session/user.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { TenantProperties } from "@/base/tenant/tenant-properties";
import type { User } from "@/common/users/user";
import { provide } from "@/registry";
import { profileActions } from "./profile-actions";

/**
 * Expected in every row, whoever is looking. Printing is offered only for the browser build
 * target, so the rows count on that target.
 */
const ALWAYS = ["copy_user_profile_link", "print_user_profile"];

/**
 * The two flags are kept apart from offers because their actions come before those of ALWAYS,
 * while offers come after them.
 */
interface Case {
  viewer: "member" | "superior" | "administrator";
  of?: Partial<User>;
  company?: Partial<TenantProperties>;
  maySendCode?: true;
  mayEdit?: true;
  offers: string[];
}

// For the administrator and the invited person the full list has eight names: the code, editing,
// the two of ALWAYS, two roles to add, deactivating and deleting.
test.each<Case>([
  { viewer: "member", offers: [] },
  { viewer: "member", of: { id: "me" }, mayEdit: true, offers: ["delete_your_account"] },
  { viewer: "member", company: { blockingUserEnabled: true }, offers: ["block_user"] },
  {
    viewer: "member",
    of: { blockedByMe: true },
    company: { blockingUserEnabled: true },
    offers: ["unblock_user"],
  },
  { viewer: "member", of: { blockedByMe: true }, offers: ["unblock_user"] },
  { viewer: "superior", offers: ["add_role_app_superior"] },
  { viewer: "member", company: { reportUserEnabled: true }, offers: [] },
  {
    viewer: "member",
    company: { reportUserEnabled: true, supportEmail: "support@a.example" },
    offers: ["report_user"],
  },
  { viewer: "member", of: { state: "INVITED", invitationSent: true }, offers: [] },
  {
    viewer: "administrator",
    of: { state: "INVITED", invitationSent: true },
    maySendCode: true,
    mayEdit: true,
    offers: ["add_role_app_admin", "add_role_app_superior", "deactivate_user", "delete_user"],
  },
  {
    viewer: "superior",
    company: { editUserProfileSuperiorEnabled: true },
    mayEdit: true,
    offers: ["add_role_app_superior"],
  },
  {
    viewer: "superior",
    of: { superior: true },
    company: { deactivateUserSuperiorEnabled: true },
    offers: ["remove_role_app_superior", "deactivate_user"],
  },
  {
    viewer: "administrator",
    of: { admin: true, enabled: false },
    mayEdit: true,
    offers: ["remove_role_app_admin", "add_role_app_superior", "activate_user", "delete_user"],
  },
  { viewer: "administrator", of: { id: "me" }, mayEdit: true, offers: ["delete_your_account"] },
])(
  "to a $viewer, the profile of $of offers $offers",
  ({ viewer, of, company, maySendCode, mayEdit, offers }) => {
    // The viewer is "me" and the plain user below is "u1", so a profile is the viewer's own only
    // where a row sets the id to "me".
    provide(UserService, {
      getUserId: () => "me",
      hasRoleAdmin: () => viewer === "administrator",
      hasRoleAdminOrSuperior: () => viewer !== "member",
      signedIn: () => true,
    });
    // What a row leaves out stays undefined here, which is how the rows cover a company that never
    // set a property.
    provide(TenantConfigurationService, {
      getTenantProperties: () => ({ appKey: "a", tenantKey: "t", ...company }),
    });
    const user = { id: "u1", enabled: true, admin: false, superior: false, blockedByMe: false };
    const actions = profileActions({ ...user, ...of } as User, () => {}).flatMap(
      (group) => group.actions,
    );
    // Keeps what follows the last dot: "report-content.label.block_user" becomes "block_user".
    const names = actions.map(({ text }) => text.split(".").at(-1));
    // Arrays are compared in order, so moving an action in the menu fails here even if the same
    // ones are offered.
    expect(names).toEqual([
      ...(maySendCode ? ["show_invitation_code"] : []),
      ...(mayEdit ? ["edit_profile"] : []),
      ...ALWAYS,
      ...offers,
    ]);
  },
);
