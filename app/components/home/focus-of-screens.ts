import { type ComponentInternalInstance, onScopeDispose, type VNode } from "vue";
import { onPageChange } from "@/base/router/app-router";
import { leadToHeading } from "@/ui/navigation/lead-to";

/**
 * The way to another screen goes with the one on which it stood, and the focus with it. Who comes to a new screen
 * begins at its heading; who comes back to one that was kept goes on where he left it.
 */
export function useFocusOfScreens() {
  const left = new WeakMap<ComponentInternalInstance, HTMLElement>();
  let focused: Element | null = null;
  let isLost = false;
  onScopeDispose(onPageChange(() => (focused = document.activeElement)));

  return {
    keepFocus({ component }: VNode): void {
      isLost = focused instanceof HTMLElement && !focused.isConnected;
      if (component && isLost) left.set(component, focused as HTMLElement);
    },
    giveFocusBack({ component }: VNode): void {
      const element = component && left.get(component);
      if (element) left.delete(component);
      setTimeout(() => {
        if (document.activeElement !== document.body) return;
        // Where somebody writes, a phone would open its keyboard.
        if (element?.matches("a, button")) element.focus({ preventScroll: true });
        else if (isLost) leadToHeading({ preventScroll: true });
      });
    },
  };
}
