/*
 * Collects a name, a colour and perhaps a picture for the new group, and passes them on with the
 * id of the chat, which the new group is made from.
 */
import { EditedGroup } from "@/common/groups/edit/edited-group";
import { GroupChangesService } from "@/common/groups/group-changes.service";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { inject } from "@/registry";
import { keepChanges } from "@/ui/forms/kept-changes";
import { RecordDialogController } from "@/ui/modal/record-dialog";

/** Makes a group of a chat and all who are in it. */
export class ConvertChatIntoGroupController extends RecordDialogController<
  { groupWrapper: GroupWrapper },
  GroupWrapper
> {
  readonly edited = new EditedGroup({ name: "", description: "" });
  /**
   * The id is part of the key, so that what was begun for one chat does not turn up in another.
   */
  readonly kept = keepChanges(`chat/${this.parameters.groupWrapper.group.id}`, this.edited);

  override end(): void {
    this.edited.dropPicture();
    super.end();
  }

  /** A colour alone is chosen again quickly. */
  override hasUnsavedChanges(): boolean {
    return this.edited.hasChanged("name") || Boolean(this.edited.picture);
  }

  protected async mayBeSaved(): Promise<boolean> {
    return this.edited.isNamed;
  }

  /**
   * The name goes out without the spaces around it; where no picture was chosen, the file is
   * undefined.
   */
  protected write(): Promise<GroupWrapper> {
    const { id } = this.parameters.groupWrapper.group;
    const { draft, picture } = this.edited;
    const { name, options } = draft;
    const changes = inject(GroupChangesService);
    return changes.convertChatIntoGroup(id, name.trim(), options.color, picture?.file);
  }
}
