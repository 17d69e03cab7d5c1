import { watch } from "vue";
import { appEvents } from "@/base/events/app-events";
import { appRouter, type StateName } from "@/base/router/app-router";
import { UserService } from "@/base/session/user.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { TenantProperties } from "@/base/tenant/tenant-properties";
import { untilDrawn } from "@/base/utils/until-drawn";
import { UserCacheService } from "@/common/users/user-cache.service";
import { Controller } from "@/controller";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { onSwipeRight } from "@/ui/navigation/swipe-right";
import { SideMenuService } from "@/ui/side-menu/side-menu.service";

/** Screens that a company can switch off. What shows one map or form goes with it. */
const MODULES: Partial<Record<StateName, keyof TenantProperties>> = {
  "home.main.app.tasks": "taskEnabled",
  "home.main.app.calendar": "calendarEnabled",
  "home.main.app.dispatch-definition": "documentDispatchEnabled",
  "home.main.app.deliver-dispatch-mapping": "documentDispatchEnabled",
};

/** The sign-in for which the frame has stood already. */
let begun: number | undefined;

/** The frame around every signed-in screen. */
export class HomeController extends Controller {
  private readonly modals = inject(VlModalService);
  readonly users = inject(UserCacheService);
  readonly navigation = inject(NavigationService);
  readonly menu = inject(SideMenuService);

  /** Counts how often the kept screens had to begin anew. */
  renewals = 0;

  constructor() {
    super();
    // The dialogs of the sign-in stay open until the frame stands. Later ones wait for who comes back to them.
    const { signInNumber } = inject(UserService);
    if (signInNumber !== begun) appEvents.emit("close-all-modals");
    begun = signInNumber;
    this.untilEnd(
      appEvents.on("caches-cleared", () => this.renewals++),
      onSwipeRight(() => {
        if (this.navigation.headerBackButton.isMenuDraggable) this.menu.open();
      }),
      watch(
        () => isSwitchedOff(appRouter.currentRoute.value.name),
        (isOff) => isOff && this.navigation.navigateToHome(),
        { immediate: true },
      ),
    );
    // Without an answer the frame stands without a picture; the cache has reported it.
    void untilDrawn().then(() => this.users.getCurrentUser().catch(() => undefined));
  }

  showMySpace(): void {
    this.menu.close();
    void this.modals.showMySpace();
  }
}

function isSwitchedOff(screen?: StateName): boolean {
  const module = screen && MODULES[screen];
  const company = inject(TenantConfigurationService).getTenantProperties();
  // On a first start, its record is still on the way.
  return Boolean(module && company.tenantKey) && !company[module!];
}
