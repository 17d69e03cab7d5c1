import { appRouter } from "@/common/navigation/app-router";
import { ServerErrorService } from "@/common/requests/server-error.service";
import { VlLocalSettings } from "@/common/storage/local-settings.service";
import { TenantConfigurationService } from "@/common/tenant/tenant-configuration.service";
import { VlUpdateService } from "@/common/update/vl-update.service";
import { BASE_CONFIG } from "@/config";
import { inject } from "@/registry";

/** Shows the company as it was last seen, and asks for its record anew when the start is over. */
export function showTenant(): void {
  const tenant = inject(TenantConfigurationService);
  const lastUsed = inject(VlLocalSettings).getLastUsedTenantProperties();
  if (!lastUsed) {
    void loadTenant();
    return;
  }
  const { serverAppKey, serverTenantKey } = BASE_CONFIG.settings;
  const keys = BASE_CONFIG.features.tenantKeyRequired
    ? {}
    : { appKey: serverAppKey, tenantKey: serverTenantKey ?? lastUsed.tenantKey };
  tenant.overwriteTenantPropertiesWithCachedTenantProperties({ ...lastUsed, ...keys });
  inject(VlUpdateService).afterStartup("update-tenant-properties", () => void loadTenant());
}

async function loadTenant(): Promise<void> {
  const { serverTenantKey } = BASE_CONFIG.settings;
  if (!serverTenantKey) return;
  try {
    await inject(TenantConfigurationService).getTenantPropertiesFromServerViaTenantKey(
      serverTenantKey,
    );
  } catch (error) {
    const isUnknown = inject(ServerErrorService).notFound(error);
    if (isUnknown && BASE_CONFIG.features.tenantKeyRequired) void appRouter.push("/");
  }
}
