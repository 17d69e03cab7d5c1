import { sortKey } from "@/base/language/sort-names";
import { t } from "@/base/language/texts";
import { DefaultImageService } from "@/common/images/default-image.service";
import { ImageUrlService } from "@/common/images/image-url.service";
import { inject } from "@/registry";
import { searchableNames } from "./name-search";
import type { User } from "./user";

/** One person as the app hands them out: everybody who shows the person shares this one object. */
export interface UserWrapper {
  user: User;
  smallProfile: SmallProfile;
}

/** What lists and cards show of a person, derived from the record. */
export interface SmallProfile {
  userId: string;
  /** "Müller, Anna" */
  userDisplayName: string;
  /** "A Müller" */
  userDisplayNameShort: string;
  userSortName: string;
  /** What a search for the person's names compares. */
  userSearchNames: string;
  profileAvatarImageUrl?: string;
  enabled: boolean;
  deleted: boolean;
  lockedSelf: boolean;
  isConfirmed: boolean;
  isInvited: boolean;
  isCreated: boolean;
  isBlockedByMe: boolean;
  userPhoneNumberIsKnown: boolean;
  userEmailAddressIsKnown: boolean;
  /** Kept current by the cache, as time passes. */
  isUserAbsent?: boolean;
  userAbsentAsISOString?: string;
  /** No person: the app itself, or changes made through its interface for other programs. */
  isSystemUser?: true;
  isGatewayUser?: true;
}

type Names = Pick<User, "firstname" | "lastname" | "alias">;

/** How a name is written: "Anna Müller", "A Müller", "Müller, Anna" or "Anna". */
type NameForm = "full" | "short" | "last-first" | "first-only";

export function generateUserDisplayName(names: Names, form: NameForm = "full"): string {
  const { firstname, lastname, alias } = names;
  if (!firstname || !lastname) return lastname || firstname || alias || "";
  switch (form) {
    case "short":
      return `${[...firstname][0]} ${lastname}`;
    case "last-first":
      return `${lastname}, ${firstname}`;
    case "first-only":
      return firstname;
    default:
      return `${firstname} ${lastname}`;
  }
}

/** "Anna Müller", for whoever speaks. Of those who have left, and of those who are no people, what they are called in lists. */
export function fullNameOf({ user, smallProfile }: UserWrapper): string {
  const name = smallProfile.deleted ? "" : generateUserDisplayName(user);
  return name || smallProfile.userDisplayName;
}

export function deriveSmallProfile(user: User): SmallProfile {
  const isDeleted = user.state === "DELETED";
  const name = (form: NameForm) =>
    isDeleted ? t("common.label.deleted_user_name") : generateUserDisplayName(user, form);
  return {
    userId: user.id,
    userDisplayName: name("last-first"),
    userDisplayNameShort: name("short"),
    userSortName: sortKey(sortName(user)),
    userSearchNames: searchableNames(user),
    profileAvatarImageUrl: inject(ImageUrlService).profileAvatar(user.id, user.lastModified),
    enabled: user.enabled,
    deleted: isDeleted,
    lockedSelf: user.lockedSelf,
    isConfirmed: user.state === "CONFIRMED",
    isInvited: user.state === "INVITED" && user.invitationSent,
    isCreated: user.state === "INVITED" && !user.invitationSent,
    isBlockedByMe: user.blockedByMe,
    userPhoneNumberIsKnown: user.mobilePhoneNumberExists,
    userEmailAddressIsKnown: user.emailExists,
  };
}

function sortName({ firstname, lastname, alias }: Names): string {
  return lastname ? lastname + (firstname ?? "") : (alias ?? "");
}

/** Stands for somebody who could not be loaded. It is never kept: who asks again loads again. */
export function missingUser(id: string): UserWrapper {
  return placeholder(id, t("common.label.loading_error_user_name"));
}

/** Stands for somebody until the record is there. */
export function loadingUser(id: string): UserWrapper {
  return placeholder(id, t("common.text.loading"));
}

/** Stands for somebody who has left, and whom the back end no longer answers. */
export function deletedUser(id: string): UserWrapper {
  const user = { id, state: "DELETED" } as User;
  return { user, smallProfile: deriveSmallProfile(user) };
}

const SYSTEM_IDS = ["-1", "unknown", "appbot"];
const GATEWAY_ID = "-2";

/** Answers for ids that belong to no person; the back end does not know them, and sends some as numbers. */
export function specialUser(idOrNumber: string | number): UserWrapper | undefined {
  const id = String(idOrNumber);
  if (SYSTEM_IDS.includes(id)) return placeholder(id, "", { isSystemUser: true });
  if (id !== GATEWAY_ID) return undefined;
  return placeholder(id, t("common.label.gateway_user"), {
    isGatewayUser: true,
    profileAvatarImageUrl: inject(DefaultImageService).getGatewayUserImage(),
  });
}

function placeholder(id: string, name: string, marks?: Partial<SmallProfile>): UserWrapper {
  const user = { id } as User;
  const names = { userDisplayName: name, userDisplayNameShort: name };
  return { user, smallProfile: { ...deriveSmallProfile(user), ...names, ...marks } };
}
