import { onScopeDispose, watch } from "vue";
import { appEvents } from "@/base/events/app-events";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { BadgeResetService } from "@/common/badges/badge-reset.service";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { inject } from "@/registry";

/** People write several messages in a row. */
const CALM = 1000;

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
  // Of what comes over the live line, the back end believes that nobody has read it.
  let telling: ReturnType<typeof setTimeout> | undefined;
  const tell = (wrapper = shown()) => wrapper && void badges.resetBadgeMessages(wrapper, true);
  onScopeDispose(
    appEvents.on("message:received", ({ groupId }) => {
      if (groupId !== shown()?.group.id) return;
      clearTimeout(telling);
      telling = setTimeout(tell, CALM);
    }),
  );
  watch(shown, (_, before) => {
    clearTimeout(telling);
    if (before) tell(before);
  });
  onScopeDispose(inject(VlUpdateService).onResumeOrOnline(() => read()));
}
