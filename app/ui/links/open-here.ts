/**
 * Opens what was clicked the app's own way. With one of these keys, the browser opens a link in a new tab or
 * window by itself.
 */
export function openHere(event: MouseEvent, open: () => unknown): void {
  const isLink = (event.target as Element).closest("a");
  if (isLink && (event.ctrlKey || event.metaKey || event.shiftKey)) return;
  event.preventDefault();
  open();
}
