import { VlUpdateService } from "@/common/update/vl-update.service";
import { inject } from "@/registry";
import { completeStart } from "./complete-start";
import { showTenant } from "./show-tenant";

/** What happens once at every start, in this order, before the first screen opens. */
export function runStartSteps(): void {
  inject(VlUpdateService);
  showTenant();
  completeStart();
}
