import { UserService } from "@/base/session/user.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { inject } from "@/registry";

export function mayCreateCalendars(): boolean {
  const user = inject(UserService);
  const { createCalendarSuperiorEnabled } = inject(
    TenantConfigurationService,
  ).getTenantProperties();
  return user.hasRoleAdmin() || Boolean(createCalendarSuperiorEnabled && user.hasRoleSuperior());
}
