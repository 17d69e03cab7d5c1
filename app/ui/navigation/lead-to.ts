/** Takes the keyboard, and whoever hears the app, to a head or to a whole part of the page. It is no stop on the way. */
export function leadTo(place?: HTMLElement | null, options?: FocusOptions): void {
  if (!place) return;
  place.tabIndex = -1;
  place.focus(options);
}

/** Whoever has lost the focus with what was there before goes on at the heading of what has come. */
export function leadToHeading(options?: FocusOptions): void {
  if (document.activeElement === document.body) leadTo(document.querySelector("h1"), options);
}
