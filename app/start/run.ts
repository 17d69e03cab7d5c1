import { watchLinks } from "@/common/links/link-taps";
import { NavigationService } from "@/common/navigation/navigation.service";
import { VlUpdateService } from "@/common/update/vl-update.service";
import { guardClicks } from "@/common/utils/click-guard";
import { watchPrinting } from "@/common/utils/print";
import { inject } from "@/registry";
import { completeStart } from "./complete-start";
import { showTenant } from "./show-tenant";

/** What happens once at every start, in this order, before the first screen opens. */
export function runStartSteps(): void {
  inject(VlUpdateService);
  inject(NavigationService);
  guardClicks();
  watchLinks();
  watchPrinting();
  showTenant();
  completeStart();
}
