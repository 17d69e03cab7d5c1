/*
 * Turns lists of added and removed ids into sentences of markup with tappable names. People are
 * looked up one by one in the user cache, groups in a list that is asked for once and shared by
 * both group sentences. The sentences are built side by side, and those without ids drop out at
 * the end. A failed lookup of a person rejects the whole answer, while a failed load of groups
 * just leaves out their sentences.
 */
import { escapeHtml, Markup } from "@/base/language/markup";
import { t, type TextKey, tMarkup } from "@/base/language/texts";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { inject } from "@/registry";
import { UserCacheService } from "./user-cache.service";
import type { UserGroup } from "./user-group";
import { UserGroupCacheService } from "./user-group-cache.service";

interface MemberChanges {
  addedUserIds?: string[];
  removedUserIds?: string[];
  addedUserGroupIds?: string[];
  removedUserGroupIds?: string[];
}

/** They name the people as `userNames`, the groups as `userGroupNames`. */
interface MemberChangeTexts {
  usersAdded: TextKey;
  usersRemoved: TextKey;
  userGroupsAdded: TextKey;
  userGroupsRemoved: TextKey;
}

/**
 * Says in up to four sentences who was added and removed. A tapped name runs the action
 * `openUserProfileModal` or `showUsersOfUserGroup` of the screen, with the id.
 */
export async function generateUserInfo(
  changes: MemberChanges,
  texts: MemberChangeTexts,
): Promise<Markup[]> {
  const { addedUserGroupIds = [], removedUserGroupIds = [] } = changes;
  const groups = inject(UserGroupCacheService).getUserGroups([
    ...addedUserGroupIds,
    ...removedUserGroupIds,
  ]);
  // Promise.all keeps this order, whichever sentence is ready first.
  const sentences = await Promise.all([
    aboutUsers(texts.usersAdded, changes.addedUserIds),
    aboutUsers(texts.usersRemoved, changes.removedUserIds),
    aboutUserGroups(texts.userGroupsAdded, addedUserGroupIds, groups),
    aboutUserGroups(texts.userGroupsRemoved, removedUserGroupIds, groups),
  ]);
  return sentences.filter((sentence) => sentence !== undefined);
}

async function aboutUsers(text: TextKey, ids: string[] = []): Promise<Markup | undefined> {
  if (ids.length === 0) return undefined;
  const users = await Promise.all(ids.map((id) => inject(UserCacheService).getUser(id)));
  const links = users.map(({ smallProfile: { userId, userDisplayNameShort } }) =>
    link("openUserProfileModal", userId, userDisplayNameShort),
  );
  // link() has escaped the names already; wrapped as Markup, the links go in as links and not as
  // text.
  return tMarkup(text, { userNames: new Markup(links.join(", ")) });
}

/** Without the list of groups there is nothing to say about them. */
async function aboutUserGroups(
  text: TextKey,
  ids: string[],
  loading: Promise<UserGroup[]>,
): Promise<Markup | undefined> {
  // Handled before the check for ids: returning first would leave a failed load as an unhandled
  // rejection when neither group list has ids.
  const groups = await loading.catch(() => undefined);
  if (ids.length === 0 || !groups) return undefined;
  const links = ids.map((id) => {
    // A group missing from the list has no title, so the text for deleted ones takes the place of
    // its name; the link keeps the id.
    const title = groups.find((group) => group.id === id)?.title;
    const name = inject(VlLanguageService).getLanguageContentViaContainer(title);
    return link("showUsersOfUserGroup", id, name ?? t("common.label.deleted"));
  });
  return tMarkup(text, { userGroupNames: new Markup(links.join(", ")) });
}

/**
 * Id and name are escaped, since both end up in HTML. `action` goes in as it is, so callers pass a
 * fixed word.
 */
function link(action: string, id: string, name: string): string {
  const text = `<strong>${escapeHtml(name)}</strong>`;
  return `<a href="#" data-action="${action}" data-ids="${escapeHtml(id)}">${text}</a>`;
}
