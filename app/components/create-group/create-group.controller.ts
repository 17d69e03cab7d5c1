/*
 * Holds the form for a new group and sends it off in one of two ways. nextOrCreate checks the
 * name, turns the draft into a NewGroup and hands it to `create` for a managed group or to
 * `chooseMembers` for any other. Both close the dialog only when they succeed, so after a refusal
 * or a failure the draft can be sent again. `isSending` keeps out a second call while the first is
 * under way.
 */
import { t } from "@/base/language/texts";
import { EditedGroup } from "@/common/groups/edit/edited-group";
import type { NewGroup } from "@/common/groups/group";
import { GroupChangesService } from "@/common/groups/group-changes.service";
import { GroupMemberService } from "@/common/groups/group-member.service";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { PermissionService } from "@/common/security/permission.service";
import type { Restriction } from "@/common/users/restriction";
import { inject } from "@/registry";
import { keepChanges } from "@/ui/forms/kept-changes";
import { DialogController } from "@/ui/modal/dialog";
import { NotificationFactory } from "@/ui/notification/notification.factory";

interface CreateGroupParameters {
  /** It will be looked after in the administration: its members are chosen here. */
  managed?: boolean;
}

/**
 * A function, so that owners, readers and authors each get arrays of their own. With one shared
 * object, adding an owner in place would add a reader and an author as well.
 */
const nobody = (): Restriction => ({ userIds: [], userGroupIds: [] });

/**
 * Creates a group. Of one that is managed the opener gets the wrapper; any other gets its members in a
 * second step, which opens the new group.
 */
export class CreateGroupController extends DialogController<
  CreateGroupParameters,
  GroupWrapper | "success"
> {
  readonly isManaged = Boolean(this.parameters.managed);
  readonly group = new EditedGroup(
    {
      name: "",
      description: "",
      options: { color: "-1", groupInvitationByAnyUser: true, eventCreationByAnyUser: true },
    },
    {
      ownerRestriction: nobody(),
      readerRestriction: nobody(),
      authorRestriction: nobody(),
    },
  );
  isSending = false;
  /**
   * Two keys keep the draft of a managed group apart from that of an ordinary one. isManaged and
   * group have to stand above, as they are read here.
   */
  readonly kept = keepChanges(this.isManaged ? "group/new-managed" : "group/new", this.group);

  override end(): void {
    this.group.dropPicture();
    super.end();
  }

  override hasUnsavedChanges(): boolean {
    return this.group.hasChanges;
  }

  /** What fails, the person has been told, and finds here what was typed. */
  async nextOrCreate(): Promise<void> {
    const { group } = this;
    // Set before the return below, so a call with the name missing counts as a check, too.
    group.wasChecked = true;
    if (!group.isNamed || this.isSending) return;
    this.isSending = true;
    const { members, name, ...looks } = group.takeCopy();
    const kind = { rapid: false, managed: this.isManaged };
    // What comes later wins: kind and the trimmed name stand last, so nothing from the copy can
    // replace them. The members lie in an object of their own in the draft but flat in the result.
    // A name typed as " Drivers " is sent as "Drivers".
    const wanted = { ...looks, ...members!, ...kind, name: name.trim() };
    const work = this.isManaged ? this.create(wanted) : this.chooseMembers(wanted);
    // Swallowing the failure here lets the next line run in any case; otherwise isSending would
    // stay true and block each further try.
    await work.catch(() => undefined);
    this.isSending = false;
  }

  private async create(wanted: NewGroup): Promise<void> {
    const restrictions = Object.values(this.group.draft.members!);
    const permissions = inject(PermissionService);
    // Saying no to the warning isn't an error: nothing is created, the dialog stays open and the
    // draft is kept.
    if (!(await permissions.showReallySaveDialogWithRestrictionWarning({ restrictions }))) return;
    const created = await inject(GroupChangesService).create(wanted, this.group.picture?.file);
    inject(NotificationFactory).success(
      t("addmembers.notification.body.group_created_no_members_invited_success"),
    );
    this.closeModal(created);
  }

  private async chooseMembers(wanted: NewGroup): Promise<void> {
    const { picture } = this.group;
    const members = inject(GroupMemberService);
    // Coming back from the choice of members gives no result, and then this dialog stays open with
    // its draft and picture.
    if (await members.selectMembersAndCreateGroup(wanted, picture?.file))
      this.closeModal("success");
  }
}
