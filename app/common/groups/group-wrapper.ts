import { t } from "@/base/language/texts";
import { UserService } from "@/base/session/user.service";
import { plain } from "@/base/storage/stored-entry";
import { isEqual } from "@/base/utils/is-equal";
import type { BadgeOwner } from "@/common/badges/badge-owners";
import type { NewestEntry } from "@/common/badges/newest-entry";
import { ImageUrlService } from "@/common/images/image-url.service";
import type { SmallProfile } from "@/common/users/user-wrapper";
import { inject } from "@/registry";
import type { Group } from "./group";
import { type GroupColors, groupColors } from "./group-colors";
import { type GroupPeople, memberIdsOf } from "./group-people";

/** One group or chat as the app hands it out: everybody who shows it shares this one object. */
export interface GroupWrapper extends GroupColors, ChatNames, BadgeOwner<"group"> {
  group: Group;
  groupImageExists: boolean;
  groupSmallSquareImageUrl?: string;
  groupPreviewImageUrl?: string;
  /** Its messages then say when it was created, and not how long ago. */
  isOlderThanMidnight: boolean;
  isCreatedByCurrentUser: boolean;
  /** Missing until the person is known, and where the app itself has created the group. */
  createdByUserDisplayName?: string;
  isCurrentUserGroupOwner: boolean;
  isCurrentUserGroupAuthor: boolean;
  isCurrentUserNotAllowedToWriteMessages: boolean;
  /** Missing where nobody has written anything yet. */
  newestEntry?: NewestEntry;
  /** Something that the person has written there was not sent. */
  isMessageSendError?: boolean;
}

/** A chat is named after its other members. A group has only the first of these. */
interface ChatNames {
  displayName: string;
  /** Says that the person is in it too, where there are several others. */
  displayNameWithSuffixYourself?: string;
  /** What a search for the names of several others compares. */
  userDisplayNameListForSearch?: string;
  /** With the signed-in person. */
  rapidGroupMemberCount?: number;
  rapidGroupAvatarImageUrls?: string[];
  /** In a chat with one other person. */
  otherPersonUserId?: string;
  oneToOneAndMemberDeactivated?: boolean;
  /** Nobody sees a chat with somebody who has left. */
  isOtherPersonDeleted?: boolean;
}

const NO_NAMES: ChatNames = {
  displayName: "",
  displayNameWithSuffixYourself: undefined,
  userDisplayNameListForSearch: undefined,
  rapidGroupMemberCount: undefined,
  rapidGroupAvatarImageUrls: undefined,
  otherPersonUserId: undefined,
  oneToOneAndMemberDeactivated: undefined,
  isOtherPersonDeleted: undefined,
};

/** Says anew what follows from the record. */
export function deriveGroupWrapper(wrapper: GroupWrapper, people: GroupPeople): void {
  const { group, rapidGroupMemberCount } = plain(wrapper);
  const names = group.rapid ? chatNames(group, people) : { displayName: group.name };
  if (names) put(wrapper, { ...NO_NAMES, ...names });
  // A chat keeps its former name until everybody is known.
  else if (!rapidGroupMemberCount) put(wrapper, { displayName: people.textInPlaceOfNames });
  put(wrapper, {
    ...groupColors(group),
    ...pictures(group),
    ...creation(group, people),
    ...rights(group, wrapper),
  });
}

/** Fields that stay the same redraw nothing. Plain data tells much faster which do. */
function put(wrapper: GroupWrapper, fields: Partial<GroupWrapper>): void {
  const known = plain(wrapper);
  for (const [field, value] of Object.entries(fields)) {
    if (!isEqual(known[field as keyof GroupWrapper], value))
      wrapper[field as never] = value as never;
  }
}

/** Answers nothing while a member is still to be loaded. */
function chatNames(group: Group, people: GroupPeople): ChatNames | undefined {
  const memberIds = memberIdsOf(group);
  const me = inject(UserService).getUserId()!;
  const otherIds = memberIds.filter((id) => id !== me);
  if (otherIds.length === 0) return ownName(people.find(me));
  const others = otherIds.flatMap((id) => people.find(id) ?? []);
  if (others.length < otherIds.length) return undefined;
  return {
    ...(memberIds.length > 2 ? manyNames(others) : oneName(others[0]!)),
    rapidGroupMemberCount: memberIds.length,
    rapidGroupAvatarImageUrls: others.flatMap((other) => other.profileAvatarImageUrl ?? []),
  };
}

/** For a chat that everybody else has left. */
const ownName = (me?: SmallProfile): ChatNames | undefined =>
  me && {
    displayName: me.userDisplayName,
    rapidGroupMemberCount: 1,
    rapidGroupAvatarImageUrls: me.profileAvatarImageUrl ? [me.profileAvatarImageUrl] : [],
  };

function manyNames(others: SmallProfile[]): ChatNames {
  const names = others.map((other) => other.userDisplayNameShort || other.userDisplayName);
  const last = names.pop()!;
  const displayName = names.length > 0 ? `${names.join(", ")} & ${last}` : last;
  return {
    displayName,
    displayNameWithSuffixYourself: `${displayName} ${t("common.label.and_yourself")}`,
    userDisplayNameListForSearch: others.map((other) => other.userDisplayName).join(""),
  };
}

function oneName({ userId, userDisplayName, enabled, deleted }: SmallProfile): ChatNames {
  return {
    displayName: userDisplayName,
    displayNameWithSuffixYourself: userDisplayName,
    otherPersonUserId: userId,
    oneToOneAndMemberDeactivated: !enabled,
    isOtherPersonDeleted: deleted,
  };
}

function pictures({ id, imageUpdatedAt, lastModified }: Group) {
  const urls = inject(ImageUrlService);
  const groupImageExists = Boolean(imageUpdatedAt);
  return {
    groupImageExists,
    groupSmallSquareImageUrl: groupImageExists
      ? urls.groupSmallSquare(id, lastModified)
      : undefined,
    groupPreviewImageUrl: groupImageExists ? urls.groupPreview(id, lastModified) : undefined,
  };
}

function creation({ createdAt, createdBy, creationDate }: Group, people: GroupPeople) {
  return {
    isOlderThanMidnight:
      Date.parse(createdAt) < new Date().setHours(0, 0, 0, 0) || creationDate > Date.now(),
    isCreatedByCurrentUser: createdBy === inject(UserService).getUserId(),
    createdByUserDisplayName: (createdBy && people.find(createdBy)?.userDisplayName) || undefined,
  };
}

function rights({ id, options }: Group, { oneToOneAndMemberDeactivated }: ChatNames) {
  const user = inject(UserService);
  const isCurrentUserGroupOwner = user.isGroupOwner(id);
  const isCurrentUserGroupAuthor = user.isGroupAuthor(id);
  const isReader = !isCurrentUserGroupOwner && !isCurrentUserGroupAuthor;
  return {
    isCurrentUserGroupOwner,
    isCurrentUserGroupAuthor,
    isCurrentUserNotAllowedToWriteMessages: Boolean(
      oneToOneAndMemberDeactivated || (isReader && options?.messageCreateByOwnerOnly),
    ),
  };
}
