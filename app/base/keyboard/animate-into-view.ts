import type { ObjectDirective } from "vue";
import { appEvents } from "@/base/events/app-events";

interface Options {
  /** Selects what moves, such as the block around the form. */
  target: string;
}

/** Room between the field and the keyboard. */
const MARGIN = 30;

const endings = new WeakMap<HTMLElement, (() => void)[]>();

/**
 * Slides a part of a form up while the keyboard of a phone would cover the field:
 * `<input v-animate-element-into-view-when-keyboard-opens="{ target: '.code' }">`
 */
export const vAnimateElementIntoViewWhenKeyboardOpens: ObjectDirective<HTMLElement, Options> = {
  mounted(field, { value: { target } }) {
    let offset = 0;

    function move(to: number): void {
      for (const element of document.querySelectorAll(target)) {
        element.animate(
          { transform: [`translateY(${offset}px)`, `translateY(${to}px)`] },
          { duration: 200, easing: "cubic-bezier(0.22, 1, 0.36, 1)", fill: "forwards" },
        );
      }
      offset = to;
    }

    endings.set(field, [
      appEvents.on("keyboard:will-show", ({ height }) => {
        const below = innerHeight - field.getBoundingClientRect().bottom;
        if (offset === 0 && below < height + MARGIN) move(below - height - MARGIN);
      }),
      appEvents.on("keyboard:will-hide", () => {
        if (offset !== 0) move(0);
      }),
    ]);
  },

  beforeUnmount(field) {
    for (const end of endings.get(field) ?? []) end();
  },
};
