import { computed, type ComputedRef, ref } from "vue";
import { appRouter } from "@/base/router/app-router";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { onVisits } from "@/controller";
import { inject } from "@/registry";

/** The group that is open, as long as somebody has the page that is being set up in front of them. */
export function useShownGroup(): ComputedRef<GroupWrapper | undefined> {
  const groups = inject(GroupCacheService);
  const { currentRoute } = appRouter;
  const page = ref<typeof currentRoute.value.name>();
  onVisits(
    () => (page.value = currentRoute.value.name),
    () => (page.value = undefined),
  );
  return computed(() => {
    const wrapper = groups.activeGroupWrapper;
    const { name, query } = currentRoute.value;
    // Whoever is on the way to another group has not seen here what is new there.
    return name === page.value && query.groupId === wrapper?.group.id ? wrapper : undefined;
  });
}
