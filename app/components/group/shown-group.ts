import { computed, type ComputedRef, ref } from "vue";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { onVisits } from "@/controller";
import { inject } from "@/registry";

/** The group that is open, as long as somebody has the page that is being set up in front of them. */
export function useShownGroup(): ComputedRef<GroupWrapper | undefined> {
  const groups = inject(GroupCacheService);
  const isVisited = ref(false);
  onVisits(
    () => (isVisited.value = true),
    () => (isVisited.value = false),
  );
  return computed(() => (isVisited.value ? groups.activeGroupWrapper : undefined));
}
