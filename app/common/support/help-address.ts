import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { inject } from "@/registry";
import { openableAddress } from "@/ui/links/addresses";

/** Where the company explains its app, if it has such a page. */
export function helpAddress(): string | undefined {
  return openableAddress(inject(TenantConfigurationService).getTenantProperties().docURL ?? "");
}
