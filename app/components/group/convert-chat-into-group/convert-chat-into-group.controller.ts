import { t } from "@/base/language/texts";
import { EditedGroup } from "@/common/groups/edit/edited-group";
import { GroupChangesService } from "@/common/groups/group-changes.service";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { inject } from "@/registry";
import { keepChanges } from "@/ui/forms/kept-changes";
import { DialogController } from "@/ui/modal/dialog";
import { NotificationFactory } from "@/ui/notification/notification.factory";

/** Makes a group of a chat and all who are in it. */
export class ConvertChatIntoGroupController extends DialogController<
  { groupWrapper: GroupWrapper },
  GroupWrapper
> {
  private readonly notifications = inject(NotificationFactory);

  readonly group = new EditedGroup({ name: "", description: "" });
  readonly kept = keepChanges(`chat/${this.parameters.groupWrapper.group.id}`, this.group);

  override end(): void {
    this.group.dropPicture();
    super.end();
  }

  /** A colour alone is chosen again quickly. */
  override hasUnsavedChanges(): boolean {
    return this.group.name.hasNewValue() || Boolean(this.group.picture);
  }

  async save(): Promise<void> {
    const { group } = this;
    await group.form.send(async () => {
      const { id } = this.parameters.groupWrapper.group;
      const { name, options } = group.looks;
      this.notifications.showWithSpinner(t("common.notification.save_progress"));
      const changes = inject(GroupChangesService);
      const work = changes.convertChatIntoGroup(id, name, options.color, group.picture?.file);
      const converted = await work.catch(() => undefined);
      // Why it is none, the person has been told.
      if (!converted) return;
      this.notifications.success(t("common.notification.save_success"));
      this.closeModal(converted);
    });
  }
}
