import { mdiEmailOpenOutline, mdiEmailOutline, mdiEyeOffOutline } from "@quasar/extras/mdi-v7";
import { t } from "@/base/language/texts";
import { BadgeResetService } from "@/common/badges/badge-reset.service";
import { GroupChangesService } from "@/common/groups/group-changes.service";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { inject } from "@/registry";
import { favoriteMark } from "@/ui/action-sheet/favorite-mark";
import { offered, type SheetButton } from "@/ui/action-sheet/open-sheet";
import { VlActionSheetService } from "@/ui/action-sheet/vl-action-sheet.service";
import { ServerErrorService } from "@/ui/notification/server-error.service";

const LONGEST_TITLE = 50;

/** What people do with a group or chat wherever it stands in a list. */
export function showGroupMenu(wrapper: GroupWrapper, event: Event): void {
  const { displayName, group } = wrapper;
  const isLong = displayName.length > LONGEST_TITLE;
  const title = isLong ? `${displayName.slice(0, LONGEST_TITLE)}...` : displayName;
  const buttons = offered([
    unreadMark(wrapper),
    // Whoever is told of a failure has been told by the service.
    favoriteMark(group.favorite, () => inject(GroupChangesService).markGroupAsFavorite(wrapper)),
    group.rapid && hideChat(group.id),
  ]);
  void inject(VlActionSheetService).show({ title, buttons }, event);
}

/** With it, people come back to a group that they have read. */
export function unreadMark(wrapper: GroupWrapper): SheetButton {
  const badges = inject(BadgeResetService);
  if (wrapper.badges?.groupUnread) {
    return {
      text: t("common.label.mark_as_read"),
      icon: mdiEmailOpenOutline,
      onTap: () => badges.markGroupAsRead(wrapper),
    };
  }
  return {
    text: t("common.label.mark_as_unread"),
    icon: mdiEmailOutline,
    // Where that fails, the mark is plainly not there.
    onTap: () => void badges.markGroupAsUnread(wrapper).catch(() => undefined),
  };
}

function hideChat(groupId: string): SheetButton {
  return {
    text: t("groupsettings.link.label.hide_rapid_group"),
    icon: mdiEyeOffOutline,
    async onTap() {
      try {
        await inject(GroupChangesService).hideGroup(groupId);
      } catch (error) {
        const text = "GroupEntityController: An error occurred hiding the rapid group";
        inject(ServerErrorService).report(error, text);
      }
    },
  };
}
