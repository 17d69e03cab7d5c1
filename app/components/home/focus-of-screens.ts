import { type ComponentInternalInstance, onScopeDispose, type VNode } from "vue";
import { onPageChange } from "@/base/router/app-router";

/**
 * Who comes back to a screen that was kept goes on where he left it. The way back may have gone with the other
 * screen, and the focus with it.
 */
export function useFocusOfScreens() {
  const left = new WeakMap<ComponentInternalInstance, HTMLElement>();
  let focused: Element | null = null;
  onScopeDispose(onPageChange(() => (focused = document.activeElement)));

  return {
    keepFocus({ component }: VNode): void {
      const wasInScreen = focused instanceof HTMLElement && !focused.isConnected;
      if (component && wasInScreen) left.set(component, focused as HTMLElement);
    },
    giveFocusBack({ component }: VNode): void {
      const element = component && left.get(component);
      if (!element) return;
      left.delete(component);
      setTimeout(() => {
        if (document.activeElement !== document.body) return;
        // Where somebody writes, a phone would open its keyboard.
        if (element.matches("a, button")) element.focus({ preventScroll: true });
      });
    },
  };
}
