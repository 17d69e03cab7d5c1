/**
 * For what takes the place of something that had the focus, such as a text that was cut: whoever goes by
 * keyboard, or listens, goes on from there.
 */
export function readOnAt(element?: Element | null): void {
  if (!(element instanceof HTMLElement)) return;
  element.tabIndex = -1;
  // Nothing can be done with it that a ring would announce.
  element.style.outline = "none";
  element.focus({ preventScroll: true });
}
