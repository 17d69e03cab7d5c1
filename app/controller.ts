import {
  getCurrentInstance,
  nextTick,
  onActivated,
  onBeforeMount,
  onBeforeUnmount,
  onDeactivated,
  onScopeDispose,
} from "vue";
import { Live } from "./live";

/**
 * What stands behind one screen or dialog. A screen that is kept alive between visits hears of each
 * visit through the three optional operations.
 */
export abstract class Controller extends Live {
  private readonly endings: (() => void)[] = [];
  /** The person has the screen in front of them. One that is kept alive may hear its answers later. */
  isVisited = false;
  /** The screen is gone: nobody needs to hear what became of its questions. */
  protected hasEnded = false;

  beforeEnter?(): void;
  entered?(): void;
  beforeLeave?(): void;

  /** Takes what has to be given back when the screen ends: the end of a subscription or timer. */
  protected untilEnd(...giveBack: (() => void)[]): void {
    this.endings.push(...giveBack);
  }

  end(): void {
    this.hasEnded = true;
    for (const giveBack of this.endings.splice(0)) giveBack();
  }
}

/** Makes the controller of the screen that is being set up, and ends it with the screen. */
export function useController<T extends Controller, P extends unknown[]>(
  controllerClass: new (...parameters: P) => T,
  ...parameters: P
): T {
  const controller = new controllerClass(...parameters);
  onVisits(
    () => {
      controller.isVisited = true;
      controller.beforeEnter?.();
      void nextTick(() => controller.isVisited && controller.entered?.());
    },
    () => {
      controller.isVisited = false;
      controller.beforeLeave?.();
    },
  );
  onScopeDispose(() => controller.end());
  return controller;
}

/** Calls at the beginning and the end of each visit of the screen that is being set up. */
export function onVisits(enter: () => void, leave?: () => void): void {
  let isVisited = false;
  const change = (isNow: boolean) => () => {
    // A screen that is kept alive hears of its first visit twice.
    if (isVisited === isNow) return;
    isVisited = isNow;
    if (isNow) enter();
    else leave?.();
  };
  // Part of a page may be made while the page is kept for later.
  if (!isKeptAway()) onBeforeMount(change(true));
  onActivated(change(true));
  onDeactivated(change(false));
  onBeforeUnmount(change(false));
}

function isKeptAway(): boolean {
  let instance = getCurrentInstance();
  while (instance && !instance.isDeactivated) instance = instance.parent;
  return instance !== null;
}
