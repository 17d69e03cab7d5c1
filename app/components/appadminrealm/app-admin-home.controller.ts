/*
 * Prepares the screen for the administration and leads from page to page and out again. When it is
 * created, it asks for open modals to be closed, and from then until it ends, a swipe to the right
 * opens the side menu. Both ways of leaving a page close that menu before they navigate.
 */
import { appEvents } from "@/base/events/app-events";
import { HelpCenterService } from "@/common/administration/help-center.service";
import { Controller } from "@/controller";
import { inject } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { onSwipeRight } from "@/ui/navigation/swipe-right";
import { SideMenuService } from "@/ui/side-menu/side-menu.service";
import type { AdminPage } from "./admin-menu";

/** The frame around every page of the administration. */
export class AppAdminHomeController extends Controller {
  readonly navigation = inject(NavigationService);
  readonly menu = inject(SideMenuService);

  constructor() {
    super();
    appEvents.emit("close-all-modals");
    this.untilEnd(onSwipeRight(() => this.menu.open()));
    void inject(HelpCenterService).accompanyScreen();
  }

  open({ state, type }: AdminPage): void {
    this.menu.close();
    // Only pages with a type pass parameters. For the others, the second argument is undefined.
    void this.navigation.navigateInAppAdminRealm(state, type && { type });
  }

  /** Back to the user's own area. */
  exit(): void {
    this.menu.close();
    this.navigation.navigateToHome();
    this.navigation.broadcastAppAdminConsoleOpenedOrClosed();
  }
}
