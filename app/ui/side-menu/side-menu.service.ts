import { appEvents } from "@/base/events/app-events";
import { appRouter } from "@/base/router/app-router";
import { VlScreenDimensionsService } from "@/base/screen/vl-screen-dimensions.service";
import { storedEntry } from "@/base/storage/stored-entry";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { Config } from "@/config";
import { Live } from "@/live";
import { inject } from "@/registry";
import { type Overlay, overlayStack } from "@/ui/overlay/overlay-stack";
import { edgeZone, isBesideControl } from "./edge-zone";

const lock = storedEntry<boolean>("leftSideMenuLockEnabled", { outlivesSignOut: true });

/** Up to this width there is no room for the menu beside the page. */
const NARROW = 1130;
/** Below this width the mouse does not open the menu. */
const SMALL = 1024;
const MENU_WIDTH = 310;

/**
 * The menu at the left of every frame. On large screens it can be locked open beside the page.
 * Otherwise it lies over the page: called by its button it keeps everything else waiting, called by
 * the mouse at the edge it goes as it came.
 */
export class SideMenuService extends Live implements Overlay {
  isOpen = false;
  /** The page waits while the menu is open. */
  isModal = false;
  /** The mouse that leaves the menu does not take it away. */
  private staysOpen = false;
  private takeAway?: () => void;

  constructor() {
    super();
    inject(VlScreenDimensionsService).onInitAndResize(({ width }) => {
      if (width <= NARROW && this.isLocked) lock.value = false;
    });
  }

  /** Stands beside the page. */
  get isLocked(): boolean {
    return Boolean(lock.value);
  }

  get isShown(): boolean {
    return this.isOpen || this.isLocked;
  }

  get canBeLocked(): boolean {
    return Config.ScreenDimensions.width > NARROW;
  }

  open(): void {
    if (this.isShown) return;
    this.isModal = true;
    this.takeAway = overlayStack.add(this);
    this.show();
  }

  close(): void {
    if (!this.isOpen) return;
    this.isOpen = false;
    this.isModal = false;
    this.staysOpen = false;
    this.takeAway?.();
    this.takeAway = undefined;
    inject(TenantConfigurationService).theme.removeThemeColorFromStack();
  }

  /** Until it is closed once, also when it is still to be opened. */
  doNotCloseOnMouseMove(): void {
    this.staysOpen = true;
  }

  /** Takes it away where it is locked, too. */
  forceClose(): void {
    if (this.isLocked) lock.value = false;
    this.close();
  }

  dismiss(): void {
    this.close();
  }

  toggleLock(): void {
    const isLocked = !this.isLocked;
    this.close();
    lock.value = isLocked;
    if (!isLocked) this.open();
  }

  /** Lets the menu of a frame open by itself, until the answered function is called. */
  serve(isLowerOnly: boolean): () => void {
    const endings = [
      appEvents.on("app-admin-console-opened-or-closed", ({ opened }) =>
        opened ? this.open() : this.close(),
      ),
      appRouter.afterEach((to, from) => {
        if (to.path !== from.path) this.close();
      }),
      ...(Config.isMobileOrTablet ? [] : [this.followMouse(isLowerOnly)]),
    ];
    return () => {
      for (const end of endings) end();
      this.close();
    };
  }

  private followMouse(isLowerOnly: boolean): () => void {
    const moved = (event: MouseEvent) => this.mouseMoved(event, isLowerOnly);
    const left = () => this.mouseAway();
    document.addEventListener("mousemove", moved, { passive: true });
    document.addEventListener("mouseleave", left);
    return () => {
      document.removeEventListener("mousemove", moved);
      document.removeEventListener("mouseleave", left);
    };
  }

  private mouseMoved({ clientX: x, clientY: y, buttons }: MouseEvent, isLowerOnly: boolean): void {
    if (this.isOpen) {
      if (x > MENU_WIDTH) this.mouseAway();
      return;
    }
    const isAtEdge = x < edgeZone(Config.ScreenDimensions, y, isLowerOnly);
    // Whoever holds a button drags something, or marks text.
    if (isAtEdge && !buttons && this.mayOpenByItself() && !isBesideControl(x, y)) this.show();
  }

  private mouseAway(): void {
    if (!this.isModal && !this.staysOpen) this.close();
  }

  private mayOpenByItself(): boolean {
    return (
      !this.isLocked &&
      !Config.doNotOpenSideMenuAutomatically &&
      !overlayStack.isCovered() &&
      Config.ScreenDimensions.width >= SMALL
    );
  }

  private show(): void {
    this.isOpen = true;
    inject(TenantConfigurationService).theme.pushThemeColorSidemenuOpen();
  }
}
