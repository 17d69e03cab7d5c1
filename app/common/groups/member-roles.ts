/*
 * Describes the roles that members of a group can have, for screens that show or change them. The
 * role names are the keys of the restrictions themselves, so a role can be used directly to reach
 * its people. Titles and help are looked up at each call.
 */
import { mdiShieldAccountOutline, mdiShieldRemoveOutline } from "@quasar/extras/mdi-v7";
import { t } from "@/base/language/texts";
import type { GroupRestrictions } from "./group-data.service";

export type Members = Required<GroupRestrictions>;
export type MemberRole = keyof Members;

/**
 * Picks just these keys, so other fields of a larger object don't come along. The restrictions are
 * the same objects, not copies.
 */
export const membersOf = (group: Members): Members => ({
  readerRestriction: group.readerRestriction,
  authorRestriction: group.authorRestriction,
  ownerRestriction: group.ownerRestriction,
});

/** In the order in which they are shown. */
export const memberRoles = () =>
  [
    {
      role: "ownerRestriction",
      title: t("common.label.group_owners"),
      help: t("creategroup.helptext.read_and_write_and_admin_permission"),
    },
    {
      role: "readerRestriction",
      title: t("common.label.members"),
      help: t("creategroup.helptext.read_permission"),
    },
    {
      role: "authorRestriction",
      title: t("common.label.members_with_extended_permissions"),
      help: t("creategroup.helptext.read_and_write_permission"),
    },
  ] as const;

/** What can be done with each person of a role, beside removing. */
export function roleChange(role: MemberRole, move: (userId: string, role: MemberRole) => unknown) {
  // Owners step down to readers, and both other roles go up to owner. An author who is made owner
  // and then steps down therefore ends as a reader.
  return role === "ownerRestriction"
    ? {
        text: t("userprofile.button.remove_group_owner_role"),
        icon: mdiShieldRemoveOutline,
        // What move answers is dropped here, so a failure has to be dealt with inside it.
        onTap: (userId: string) => void move(userId, "readerRestriction"),
      }
    : {
        text: t("userprofile.button.make_group_owner"),
        icon: mdiShieldAccountOutline,
        onTap: (userId: string) => void move(userId, "ownerRestriction"),
      };
}
