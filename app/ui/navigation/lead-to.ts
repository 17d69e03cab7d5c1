/** Takes the keyboard, and whoever hears the app, to a head or to a whole part of the page. It is no stop on the way. */
export function leadTo(place?: HTMLElement | null, options?: FocusOptions): void {
  if (!place) return;
  place.tabIndex = -1;
  place.focus(options);
}
