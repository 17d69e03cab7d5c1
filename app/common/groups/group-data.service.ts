import { BaseUrl } from "@/base/requests/base-url";
import { HttpClient, orGone } from "@/base/requests/http-client";
import { path } from "@/base/requests/path";
import { UserService } from "@/base/session/user.service";
import type { Restriction } from "@/common/users/restriction";
import { inject } from "@/registry";
import type { Group, GroupOptions, NewGroup } from "./group";

const ROOT = BaseUrl.group;
/** The address of all groups. */
const LIST = ROOT.slice(0, -1);

export interface GroupChanges {
  name: string;
  description: string;
  options?: GroupOptions;
  imageUpdatedAt?: string;
}

export interface GroupRestrictions {
  readerRestriction: Restriction;
  authorRestriction: Restriction;
  /** Without it, the owners stay. */
  ownerRestriction?: Restriction;
}

/** The calls of the group service. */
export class GroupDataService {
  private readonly http = inject(HttpClient);
  private readonly user = inject(UserService);

  load(groupId: string): Promise<Group> {
    return this.http.get(path`${ROOT}${groupId}`);
  }

  /** Every group and chat of the signed-in person, but for hidden chats. */
  loadGroups(): Promise<Group[]> {
    return this.http.get(LIST, { isLarge: true });
  }

  loadHiddenRapidGroup(groupId: string): Promise<Group> {
    return this.http.get(path`${ROOT}${groupId}/rapid`);
  }

  loadGroupsForAdminRealm(): Promise<Group[]> {
    return this.http.get(`${ROOT}admin`, { isLarge: true });
  }

  /** For a chat of people who have one already, that one is answered. */
  create(group: NewGroup): Promise<Group> {
    return this.http.post(LIST, group);
  }

  /** With `imageChanged` everybody loads the picture anew. */
  update(groupId: string, changes: GroupChanges, imageChanged = false): Promise<Group> {
    return this.http.put(path`${ROOT}${groupId}`, withImageTime(changes, imageChanged));
  }

  updateManagedGroup(
    groupId: string,
    changes: GroupChanges & Required<GroupRestrictions>,
    imageChanged = false,
  ): Promise<Group> {
    return this.http.put(path`${ROOT}admin/${groupId}`, withImageTime(changes, imageChanged));
  }

  trashGroup(groupId: string): Promise<unknown> {
    return orGone(this.http.put(path`${ROOT}${groupId}/trash`, { trash: true }));
  }

  trashManagedGroup(groupId: string): Promise<unknown> {
    return orGone(this.http.put(path`${ROOT}admin/${groupId}/trash`, { trash: true }));
  }

  hideGroup(groupId: string): Promise<unknown> {
    return this.http.put(path`${ROOT}${groupId}/hide`, { hide: true });
  }

  markGroupAsFavorite(groupId: string, favorite: boolean): Promise<Group> {
    return this.http.put(path`${ROOT}${groupId}/member/favorite`, { favorite });
  }

  /** The answer may be empty. */
  updateRestrictions(groupId: string, restrictions: GroupRestrictions): Promise<Group | undefined> {
    return this.http.put(path`${ROOT}${groupId}/member/restriction`, restrictions);
  }

  /** Tells whether the signed-in person still belongs to the group through a user group. */
  removeMember(
    groupId: string,
    userId: string,
  ): Promise<{ currentUserInGroup: boolean } | undefined> {
    return this.http.delete(path`${ROOT}${groupId}/member/${userId}`);
  }

  convertChatIntoGroup(groupId: string, name: string, color: string): Promise<unknown> {
    return this.http.put(path`${ROOT}${groupId}/change`, { name, color });
  }

  /** Makes the signed-in person a member. Answers the id of the group. */
  async confirmInvitation(code: string): Promise<string> {
    const body = { userId: this.user.getUserId(), code };
    const answer = this.http.put<{ groupId: string }>(`${ROOT}invitation/confirm/code`, body);
    return (await answer).groupId;
  }

  /** The code with which somebody who is no member of the app yet joins it and the group. */
  getInvitationCodeForGroup(userId: string, groupId: string): Promise<{ code: string }> {
    return this.http.get(path`${ROOT}${groupId}/member/${userId}/invitation/code`);
  }

  sendGroupInvitationReminder(groupId: string, userId: string): Promise<unknown> {
    return this.http.put(path`${ROOT}${groupId}/invitation/reminder`, { userId });
  }
}

function withImageTime<T extends GroupChanges>(changes: T, imageChanged: boolean): T {
  return imageChanged ? { ...changes, imageUpdatedAt: new Date().toISOString() } : changes;
}
