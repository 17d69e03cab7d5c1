import { onScopeDispose, watch } from "vue";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { BadgeResetService } from "@/common/badges/badge-reset.service";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { inject } from "@/registry";

/** Whoever has a chat in front of them has read what comes. Without a group, none is shown. */
export function readWhileShown(shown: () => GroupWrapper | undefined): void {
  const badges = inject(BadgeResetService);
  const unread = () => {
    const { messageSum = 0, messageReactionSum = 0 } = shown()?.badges ?? {};
    return messageSum + messageReactionSum;
  };
  const read = () => {
    if (unread() > 0) void badges.resetBadgeMessages(shown()!);
  };
  // Another window may have counted them.
  watch([shown, unread], read, { immediate: true });
  // What has come over the live line was never announced.
  watch(shown, (_, before) => before && void badges.resetBadgeMessages(before, true));
  onScopeDispose(inject(VlUpdateService).onResumeOrOnline(() => read()));
}
