/*
 * Runs the settings dialog of a group or chat. What owners edit collects in a draft, and saving
 * lays only the edits over the group as it is at that moment, so changes by others are kept.
 * Notifications, favourites and the cache act at once, without the draft. Leaving, deleting,
 * hiding and converting end the dialog, and leaving first checks that somebody remains to look
 * after the group. The fields build on each other in their order: wrapper comes first, then the
 * draft made from it, then kept, which wraps the draft.
 */
import { appEvents } from "@/base/events/app-events";
import { t, type TextKey } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { UserService } from "@/base/session/user.service";
import { CacheService } from "@/common/cache/cache.service";
import { EditedGroup } from "@/common/groups/edit/edited-group";
import type { Group } from "@/common/groups/group";
import { GroupChangesService } from "@/common/groups/group-changes.service";
import { mayCreateGroups } from "@/common/groups/group-rights";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { membersOf } from "@/common/groups/member-roles";
import { MessagesCacheService } from "@/common/messages/messages-cache.service";
import { plainTextToHtml } from "@/common/rich-text-editor/paste/plain-text";
import { linesOf } from "@/common/rich-text/lines-of";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { keepChanges } from "@/ui/forms/kept-changes";
import { laidOver } from "@/ui/forms/laid-over";
import { RecordDialogController } from "@/ui/modal/record-dialog";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { VlPopupService } from "@/ui/popup/vl-popup.service";

interface SettingsParameters {
  groupWrapper: GroupWrapper;
  calledFromAppAdminRealm?: boolean;
}

/** What owners change about a group, and what everybody sets for himself. */
export class SettingsController extends RecordDialogController<SettingsParameters, void> {
  private readonly changes = inject(GroupChangesService);
  private readonly modals = inject(VlModalService);
  private readonly navigation = inject(NavigationService);
  private readonly popups = inject(VlPopupService);

  readonly wrapper = this.parameters.groupWrapper;
  readonly isFromAdminRealm = Boolean(this.parameters.calledFromAppAdminRealm);
  readonly isChat = this.wrapper.group.rapid;
  /** Only in the administration, members are changed here. */
  readonly edited = new EditedGroup(
    this.wrapper.group,
    this.isFromAdminRealm ? membersOf(this.wrapper.group) : undefined,
  );
  /**
   * The key carries the group's id, so that the changes of one group are not mixed up with those
   * of another.
   */
  readonly kept = keepChanges(`group/${this.wrapper.group.id}`, this.edited);

  constructor(parameters: SettingsParameters, closeModal: () => void) {
    super(parameters, closeModal);
    // Another owner may delete the group meanwhile. What was written here stays, to be copied.
    const close = ({ groupId }: { groupId: string }) =>
      groupId === this.wrapper.group.id && !this.hasUnsavedChanges() && this.closeModal();
    this.untilEnd(appEvents.on("group:clearcache", close));
  }

  override end(): void {
    // Lets go of a picture that was chosen in this dialog, before the base class ends the rest.
    this.edited.dropPicture();
    super.end();
  }

  get mayChange(): boolean {
    // A chat has no settings to change, not even for its owner or in the administration.
    return !this.isChat && (this.wrapper.isCurrentUserGroupOwner || this.isFromAdminRealm);
  }

  get mayConvert(): boolean {
    const { userIds } = this.wrapper.group.ownerRestriction;
    // The count is of owners: a chat with three can become a group, one with two cannot. The
    // person must also have the right to create groups.
    return this.isChat && userIds.length > 2 && mayCreateGroups();
  }

  async editDescription(): Promise<void> {
    const { name } = this.kept;
    const { description } = this.edited.draft;
    const oldDescription = linesOf(description);
    const text = await this.modals.showEventDescription({ name, oldDescription });
    // Without a result from the dialog, the draft stays as it was.
    if (!text) return;
    // The dialog works on plain lines, while the draft holds HTML. If the text it started from is
    // still the one given to it, the draft's own HTML serves as the state before, because a
    // conversion from plain text need not give the same markup. Otherwise the dialog's own
    // starting text is converted.
    const before = text.was === oldDescription ? description : plainTextToHtml(text.was);
    this.edited.giveBack({
      before: { description: before },
      after: { description: plainTextToHtml(text.is) },
    });
  }

  protected async mayBeSaved(): Promise<boolean> {
    // A group without a name is not sent, and write() is not reached.
    return this.edited.isNamed;
  }

  protected async write(): Promise<void> {
    const { edited } = this;
    // Passed on as a function, so that the present group is loaded during the update and not when
    // the dialog opened. If another owner has changed the colour and here only the name was
    // edited, both changes end up in the result.
    const layOver = (load: () => Promise<Group | undefined>) => laidOver(edited, load);
    await this.changes.update(this.wrapper.group, layOver, edited.picture?.file);
  }

  // What everybody sets for himself

  showNotificationSettings(): void {
    void this.modals.showGroupNotificationSettings({ groupWrapper: this.wrapper });
  }

  clearCache(): void {
    void inject(CacheService).clearCacheForGroup(this.wrapper.group.id);
  }

  toggleFavorite(): void {
    void this.changes.markGroupAsFavorite(this.wrapper);
  }

  // The end of a group or chat

  async convertChatIntoGroup(): Promise<void> {
    const group = await this.modals.showConvertChatIntoGroup({ groupWrapper: this.wrapper });
    // No group comes back when nothing was converted, and then the settings stay open.
    if (group) this.closeModal();
  }

  async hideChat(): Promise<void> {
    // Closes before the request, so a failure can no longer be shown in the dialog and is reported
    // by the service instead.
    this.closeModal();
    try {
      await this.changes.hideGroup(this.wrapper.group.id);
    } catch (error) {
      const text = "SettingsController: An error occurred hiding the group";
      inject(ServerErrorService).report(error, text);
    }
  }

  async leave(): Promise<void> {
    // Comes before the confirmation: nobody should be asked about a step that he may not take.
    if (this.isNeeded) return this.showWhoIsLeft();
    const isSure = await this.popups.confirm(
      t("groupsettings.popup.title.leave_group"),
      t("groupsettings.popup.body.leave_group"),
      t("groupsettings.popup.oktext.leave_group"),
    );
    if (!isSure) return;
    try {
      // The answer may also be no without an error, as when a user group keeps the person in the
      // group. Then there is no success message and no way home, but the dialog closes all the
      // same.
      if (await this.leaveUnheard()) {
        this.notifications.success(t("groupsettings.notification.leave_group_success"));
        this.navigation.replaceByHome();
      }
      this.closeModal();
    } catch (error) {
      this.failed("leave", error);
    }
  }

  async delete(): Promise<void> {
    const isSure = await this.popups.confirmDelete(
      t("groupsettings.popup.title.delete_group"),
      t("groupsettings.popup.body.delete_group"),
      t("groupsettings.popup.oktext.delete_group"),
    );
    if (!isSure) return;
    // The spinner stays until the success message replaces it or failed() hides it.
    this.notifications.showWithSpinner(t("groupsettings.notification.delete_group_progress"));
    try {
      await this.changes.trashGroup(this.wrapper);
      this.notifications.success(t("groupsettings.notification.delete_group_success"));
      this.closeModal();
    } catch (error) {
      this.failed("delete", error);
    }
  }

  /** The live line tells members who were removed: whoever leaves by himself need not hear it. */
  private async leaveUnheard(): Promise<boolean> {
    const messages = inject(MessagesCacheService);
    // Has to come before the request, or the line could still report the person's own removal.
    messages.hangUp();
    let hasLeft = false;
    try {
      hasLeft = await this.changes.leaveGroup(this.wrapper);
      return hasLeft;
    } finally {
      // Runs after a refusal and after an error alike, since hasLeft is still false in both.
      // Without it, a person who remains a member would get no more live messages of this group.
      if (!hasLeft) messages.listen(this.wrapper.group.id);
    }
  }

  /** The others would be left without anybody who looks after the group. */
  private get isNeeded(): boolean {
    const { ownerRestriction, authorRestriction, readerRestriction } = this.wrapper.group;
    const others = [ownerRestriction, authorRestriction, readerRestriction];
    // Each list is looked at by itself. An owner "me" with one reader "a" gives two lists of one,
    // which does not count as others. Two readers do, and so does a single user group, whose size
    // is not known here.
    const hasOthers = others.some(
      ({ userIds, userGroupIds }) => userIds.length > 1 || userGroupIds.length > 0,
    );
    const me = inject(UserService).getUserId();
    const { userIds, userGroupIds } = ownerRestriction;
    // The check for an empty list is needed because every() is true for one. An owning user group
    // is enough to let the person go.
    const isLastOwner =
      userIds.length > 0 && userGroupIds.length === 0 && userIds.every((id) => id === me);
    return hasOthers && isLastOwner;
  }

  private async showWhoIsLeft(): Promise<void> {
    await this.popups.alert(
      t("groupsettings.popup.title.last_owner_cant_leave"),
      t("groupsettings.popup.body.last_owner_cant_leave"),
      t("groupsettings.popup.oktext.last_owner_cant_leave"),
    );
    // The settings have to be gone before the members tab opens, where another owner can be named.
    this.closeModal();
    await this.navigation.navigateToGroupMembersTab(this.wrapper.group.id);
  }

  private failed(what: "leave" | "delete", error: unknown): void {
    // Takes away the spinner that delete() may have left. For leaving there is none of its own to
    // hide.
    this.notifications.hide();
    // An error that the service has dealt with needs neither a log entry nor a second message.
    if (inject(ServerErrorService).handleError(error)) return;
    const doing = { leave: "leaving", delete: "deleting" }[what];
    vlRemoteLogger.error(`SettingsController: An error occurred ${doing} the group`, error);
    // With satisfies, the compiler checks that the keys built for both "leave" and "delete" exist
    // among the texts.
    void this.notifications.error(
      t(`groupsettings.notification.body.${what}_group_error` satisfies TextKey),
      t(`groupsettings.notification.title.${what}_group_error` satisfies TextKey),
    );
  }
}
