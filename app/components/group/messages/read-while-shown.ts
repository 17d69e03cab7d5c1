import { onScopeDispose, watch } from "vue";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { BadgeResetService } from "@/common/badges/badge-reset.service";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { inject } from "@/registry";

/** Whoever has a chat in front of them has read what comes. Without a group, none is shown. */
export function readWhileShown(shown: () => GroupWrapper | undefined): void {
  const badges = inject(BadgeResetService);
  const read = (wrapper = shown()) => {
    const { messageSum, messageReactionSum } = wrapper?.badges ?? {};
    if (wrapper && (messageSum || messageReactionSum)) void badges.resetBadgeMessages(wrapper);
  };
  watch(
    () => shown()?.badges,
    () => read(),
    { immediate: true },
  );
  // What has come over the live line was never announced.
  watch(shown, (_, before) => before && void badges.resetBadgeMessages(before, true));
  onScopeDispose(inject(VlUpdateService).onResumeOrOnline(() => read()));
}
