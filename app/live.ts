import { computed, reactive } from "vue";

/**
 * Base of everything with state that screens show: a changed field redraws what shows it. `this` is
 * the live object everywhere, so fields are `private`, never `#private`, and objects that are not
 * ours (an editor, a map, a socket) are wrapped in `markRaw`.
 */
export abstract class Live {
  constructor() {
    return reactive(this) as this;
  }
}

/**
 * A field of a live object that is made from others: when it is first read, and again only when those have
 * changed.
 */
export const derived = <T>(make: () => T): T => computed(make) as unknown as T;
