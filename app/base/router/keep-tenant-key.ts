import { watch } from "vue";
import { BASE_CONFIG } from "@/config";
import { appRouter } from "./app-router";

/** An address that somebody passes on leads to the same company, until the answered function is called. */
export function keepTenantKeyInAddress(): () => void {
  return watch(
    appRouter.currentRoute,
    ({ query, matched }) => {
      const tenantKey = BASE_CONFIG.settings.serverTenantKey;
      if (query.tenantKey || !tenantKey || matched.length === 0) return;
      void appRouter.replace({ query: { ...query, tenantKey } });
    },
    { immediate: true },
  );
}
