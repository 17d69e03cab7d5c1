import { AppSystemService } from "@/base/tenant/app-system.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { inject } from "@/registry";

/** Which areas the company has switched on and lets the signed-in person use. */
export const mayUse = {
  userDirectory(): boolean {
    const { userDirectoryEnabled, showUserDirectoryProtection } = inject(
      TenantConfigurationService,
    ).getTenantProperties();
    return (
      Boolean(userDirectoryEnabled) &&
      inject(AppSystemService).isProtectedButAllowedForCurrentUser(showUserDirectoryProtection)
    );
  },
};
