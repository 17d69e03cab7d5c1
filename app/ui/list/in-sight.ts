import type { Directive } from "vue";

interface Watcher {
  /** Hears at once, and then of each change. */
  tell(isInSight: boolean): unknown;
  /** How far beyond the screen counts as in sight. */
  margin?: string;
}

const observers = new WeakMap<Element, IntersectionObserver>();

/** Tells a screen whether an element is to be seen, such as the end of a list that grows as it is scrolled. */
export const vInSight: Directive<Element, Watcher> = {
  mounted(element, { value: { tell, margin } }) {
    // While the browser is busy, several changes come at once. The last one says how it is now.
    const observer = new IntersectionObserver((changes) => tell(changes.at(-1)!.isIntersecting), {
      rootMargin: margin,
    });
    observer.observe(element);
    observers.set(element, observer);
  },
  beforeUnmount: (element) => observers.get(element)?.disconnect(),
};
