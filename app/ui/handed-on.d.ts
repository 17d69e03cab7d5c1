import type { Scroll, TouchSwipe } from "quasar";
import type { HTMLAttributes } from "vue";

type HandedOnEvent =
  | "onClick"
  | "onDblclick"
  | "onMousedown"
  | "onPointerenter"
  | "onPointerleave"
  | "onKeydown"
  | "onKeyup"
  | "onFocus"
  | "onFocusin"
  | "onBlur"
  | "onLoad"
  | "onToggle";

declare module "vue" {
  /**
   * What a component doesn't listen to itself, its element does. Other events must be its own, and other
   * properties, too: `htmlAttributes` in `tsconfig.json` names those that may go to its element.
   */
  // eslint-disable-next-line @typescript-eslint/no-empty-object-type
  interface ComponentCustomProps extends Pick<HTMLAttributes, HandedOnEvent> {}
  interface AriaAttributes {
    "aria-description"?: string;
  }
  interface GlobalDirectives {
    vScroll: Scroll;
    vTouchSwipe: TouchSwipe;
  }
}
