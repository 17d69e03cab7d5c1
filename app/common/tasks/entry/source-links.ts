import type { MarkupActions } from "@/base/language/markup";
import { appEvents } from "@/base/events/app-events";
import { t } from "@/base/language/texts";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { openUserProfile } from "@/common/users/open-user-profile";
import { inject } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { VlPopupService } from "@/ui/popup/vl-popup.service";

/** A task that was made from something else ends with links that lead back there. */
export const sourceLinks: MarkupActions = {
  openUserProfile: (userId) => void (userId && openUserProfile(userId)),
  showChatMessage: (groupId) => void showGroup(groupId!),
  showArticle(channelId, articleId) {
    appEvents.emit("close-all-modals");
    void inject(NavigationService).navigateToChannel(channelId!, { articleId });
  },
};

async function showGroup(groupId: string): Promise<void> {
  if (!inject(GroupCacheService).existsCachedGroup(groupId)) {
    await inject(VlPopupService).alert(
      t("mynotifications.popup.title.group_cannot_be_opened"),
      t("mynotifications.popup.body.group_cannot_be_opened"),
      t("common.button.close"),
    );
    return;
  }
  appEvents.emit("close-all-modals");
  await inject(NavigationService).navigateToGroup(groupId);
}
