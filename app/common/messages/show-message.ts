import { t } from "@/base/language/texts";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { VlPopupService } from "@/ui/popup/vl-popup.service";

/** Shows a message among those around it. Answers whether the person has gone on to its group from there. */
export async function showMessage(groupId: string, messageId: string): Promise<boolean> {
  if (!inject(GroupCacheService).existsCachedGroup(groupId)) {
    await inject(VlPopupService).alert(
      t("mynotifications.popup.title.group_cannot_be_opened"),
      t("mynotifications.popup.body.group_cannot_be_opened"),
      t("common.button.ok_got_it"),
    );
    return false;
  }
  const parameters = { groupId, messageId, showJumpToGroupButton: true };
  return (await inject(VlModalService).showMessages(parameters)) === "navigate_to_group";
}
