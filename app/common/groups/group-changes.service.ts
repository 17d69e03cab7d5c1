import { appEvents } from "@/base/events/app-events";
import { t, type TextKey, type TextParameters } from "@/base/language/texts";
import { createOnce } from "@/base/requests/create-once";
import { savedRecord } from "@/base/requests/saved-record";
import { UserService } from "@/base/session/user.service";
import { plain } from "@/base/storage/stored-entry";
import { omit } from "@/base/utils/omit";
import { toggleFavorite } from "@/common/cache/toggle-favorite";
import { UploadService } from "@/common/files/upload.service";
import { ImageUrlService } from "@/common/images/image-url.service";
import { restrictionsOf, unite } from "@/common/users/restriction";
import { UserCacheService } from "@/common/users/user-cache.service";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import type { Group, NewGroup } from "./group";
import { GroupCacheService } from "./group-cache.service";
import { type GroupChanges, GroupDataService, type GroupRestrictions } from "./group-data.service";
import type { GroupWrapper } from "./group-wrapper";
import { membersOf } from "./member-roles";

/** Those of user groups don't count. */
const MOST_MEMBERS = 500;

/** The end of the keys of what is said. */
type Texts =
  | "create_group_error"
  | "create_group_with_too_many_members"
  | "update_group_error"
  | "user_blocked"
  | "user_blocked_by_me";

type EditedGroup = Pick<Group, "id" | "managed"> & GroupChanges & Required<GroupRestrictions>;

/**
 * What people do with groups and chats. Whoever shows a group follows at once. What fails rejects, and
 * the person has been told why unless it says otherwise.
 */
export class GroupChangesService {
  private readonly data = inject(GroupDataService);
  private readonly groups = inject(GroupCacheService);
  private readonly user = inject(UserService);
  private readonly notifications = inject(NotificationFactory);
  private readonly serverErrors = inject(ServerErrorService);

  /** For a chat of people who have one already, that one is answered. */
  async create(group: NewGroup, picture?: Blob): Promise<GroupWrapper> {
    this.checkMemberCount(group);
    const created = await this.send(group).catch((error) => this.notCreated(group, error));
    const wrapper = await this.show(created);
    if (group.rapid) this.groups.reload();
    if (!picture || !(await this.upload(created.id, picture))) return wrapper;
    // The group is there, whatever comes of its picture: nobody creates it again.
    return this.save(created, true).catch(() => wrapper);
  }

  /**
   * Changes the members only of a managed group, and only for administrators. `edit` lays the changes
   * over the group as it loads it then: another owner may have saved since it came. Where it rejects, all stays.
   */
  async update(
    known: Group,
    edit: (load: () => Promise<Group | undefined>) => Promise<Group>,
    picture?: Blob,
  ): Promise<GroupWrapper> {
    const changed = await edit(() => this.loadPresent(known));
    this.checkMemberCount(changed);
    if (picture) await this.replacePicture(known.id, picture);
    return this.save(changed, Boolean(picture));
  }

  async updateRestrictions(groupId: string, members: GroupRestrictions): Promise<GroupWrapper> {
    this.checkMemberCount(members);
    const updated = await this.serverErrors.told(
      `GroupCacheService: Error updating restrictions for group with id ${groupId}`,
      this.data.updateRestrictions(groupId, members),
    );
    if (!updated) throw new Error("The back end has not answered the group with its members");
    return this.groups.take(updated);
  }

  markGroupAsFavorite(wrapper: GroupWrapper): Promise<void> {
    return toggleFavorite(
      () => wrapper.group,
      async (isFavorite) => {
        const request = this.data.markGroupAsFavorite(wrapper.group.id, isFavorite);
        const doing = "GroupCacheService: Error marking group as favorite";
        this.groups.take(await this.serverErrors.told(doing, request));
      },
    );
  }

  async convertChatIntoGroup(
    groupId: string,
    name: string,
    color: string,
    picture?: Blob,
  ): Promise<GroupWrapper> {
    const chat = plain(this.groups.getGroupWrapper(groupId)!.group);
    if (picture) await this.replacePicture(groupId, picture);
    await this.serverErrors.told(
      "GroupChangesService: Error converting a chat into a group",
      this.data.convertChatIntoGroup(groupId, name, color),
    );
    const group = { ...chat, rapid: false, name, options: { ...chat.options, color } };
    const wrapper = this.groups.take(group);
    // Only a record that names its time shows the picture.
    return picture ? this.save(group, true).catch(() => wrapper) : wrapper;
  }

  /** Answers no where a user group still makes the person a member. Says nothing of a failure. */
  async leaveGroup({ group }: GroupWrapper): Promise<boolean> {
    this.notifications.showWithSpinner(t("groupsettings.notification.leave_group_progress"));
    try {
      const userId = this.user.getUserId()!;
      const answer = await this.data.removeMember(group.id, userId);
      if (!answer?.currentUserInGroup) {
        this.groups.remove(group.id);
        return true;
      }
    } finally {
      this.notifications.hide();
    }
    this.groups.getOrLoadGroupWrapper(group.id, true).catch(() => undefined);
    void inject(VlPopupService).alert(
      t("group.notification.title.still_part_of_the_group_via_user_group"),
      t("group.notification.body.still_part_of_the_group_via_user_group"),
      t("common.button.close"),
    );
    return false;
  }

  /** Deletes it for everybody. Says nothing of a failure. */
  async trashGroup({ group }: GroupWrapper): Promise<void> {
    const { id, managed } = group;
    const isByAdmin = managed && this.user.hasRoleAdmin();
    await this.end(id, isByAdmin ? this.data.trashManagedGroup(id) : this.data.trashGroup(id));
  }

  /**
   * Takes a chat out of the person's lists until somebody writes in it. It goes at once, and is back at
   * once when that fails. Says nothing of a failure.
   */
  async hideGroup(groupId: string): Promise<void> {
    const bringBack = this.groups.leaveOut(groupId);
    try {
      await this.end(groupId, this.data.hideGroup(groupId));
    } finally {
      bringBack();
    }
  }

  /** Opens the chat with other people, or begins it. The way there leads through no dialog. */
  async startDirectMessage(userIds: string[], keepsDialogs = false): Promise<GroupWrapper> {
    const me = this.user.getUserId();
    if (userIds.every((id) => id === me)) throw new Error("Nobody chats with himself");
    if (!keepsDialogs) appEvents.emit("close-all-modals");
    return this.create({ name: "", rapid: true, ownerRestriction: { userIds, userGroupIds: [] } });
  }

  loadGroupsForAdminRealm(): Promise<Group[]> {
    return this.serverErrors.logged(
      "GroupCacheService: Error loading managed groups in app admin area",
      this.data.loadGroupsForAdminRealm(),
    );
  }

  /** Administrators need not be members of the groups that they look after. */
  private loadPresent({ id, managed }: Group): Promise<Group | undefined> {
    const answer =
      managed && this.user.hasRoleAdmin()
        ? this.data.loadGroupsForAdminRealm().then((all) => all.find((group) => group.id === id))
        : this.data.load(id);
    const textOfFailure = `GroupCacheService: Error loading group with id ${id}`;
    return this.serverErrors.told(textOfFailure, answer, saying("update_group_error"));
  }

  private send(group: NewGroup): Promise<Group> {
    const create = () => savedRecord(this.data.create(group), "id");
    if (group.rapid) return create();
    // Whoever creates a group of his own comes to its owners.
    const content = group.managed ? group : omit(group, "ownerRestriction");
    return createOnce<Group>({
      place: "groups",
      wanted: { ...content, createdBy: this.user.getUserId() },
      id: "id",
      known: this.groups.getGroupWrappers().map((wrapper) => wrapper.group),
      load: () => (group.managed ? this.data.loadGroupsForAdminRealm() : this.data.loadGroups()),
      create,
    });
  }

  /** Answers whether the picture has arrived; if not, the person has been told why. */
  private upload(groupId: string, picture: Blob): Promise<boolean> {
    return inject(UploadService).uploadImage(inject(ImageUrlService).groupUpload(groupId), picture);
  }

  private async replacePicture(groupId: string, picture: Blob): Promise<void> {
    if (!(await this.upload(groupId, picture))) throw new Error("The picture has not arrived");
  }

  private async save(group: EditedGroup, imageChanged: boolean): Promise<GroupWrapper> {
    const { id, name, description, options, imageUpdatedAt, managed } = group;
    const changes = { name, description, options, imageUpdatedAt };
    const answer =
      managed && this.user.hasRoleAdmin()
        ? this.data.updateManagedGroup(id, { ...changes, ...membersOf(group) }, imageChanged)
        : this.data.update(id, changes, imageChanged);
    const textOfFailure = `GroupCacheService: Error updating group with id ${id}`;
    return this.show(
      await this.serverErrors.told(textOfFailure, answer, saying("update_group_error")),
    );
  }

  /** Administrators need not be members of the groups that they look after. */
  private async show(group: Group): Promise<GroupWrapper> {
    const isOwn = !group.managed || this.groups.existsCachedGroup(group.id);
    return isOwn ? this.groups.take(group) : this.groups.wrap(group);
  }

  /** Whatever came of it, the list then says what is there. */
  private async end(groupId: string, request: Promise<unknown>): Promise<void> {
    try {
      await request;
      this.groups.remove(groupId);
    } finally {
      this.groups.reload();
    }
  }

  private checkMemberCount(members: Partial<GroupRestrictions>): void {
    const selectedCount = unite(restrictionsOf(members)).userIds.length;
    if (selectedCount <= MOST_MEMBERS) return;
    this.say("create_group_with_too_many_members", { maxCount: MOST_MEMBERS, selectedCount });
    throw new Error("to_many_members");
  }

  /** Who has blocked somebody gets no chat with that person, and neither does the other. */
  private async notCreated(group: NewGroup, error: unknown): Promise<never> {
    const [partner, ...others] = group.ownerRestriction.userIds;
    const isRefused = group.rapid && partner && others.length === 0;
    if (!isRefused || this.serverErrors.getStatusCode(error) !== 412) {
      const textOfFailure = "GroupCacheService: Error creating group";
      return this.serverErrors.told(
        textOfFailure,
        Promise.reject(error),
        saying("create_group_error"),
      );
    }
    const users = inject(UserCacheService);
    const known = await users.refreshUser(partner).catch(() => undefined);
    this.say(known?.smallProfile.isBlockedByMe ? "user_blocked_by_me" : "user_blocked");
    throw error;
  }

  private say(texts: Texts, parameters?: TextParameters): void {
    const [body, title] = saying(texts);
    void this.notifications.error(t(body, parameters), t(title, parameters));
  }
}

const saying = (texts: Texts): [TextKey, TextKey] => [
  `group.notification.body.${texts}`,
  `group.notification.title.${texts}`,
];
