/**
 * For what moves the page when a field is left, such as a new message. While somebody is clicking elsewhere, it
 * waits: the click would miss.
 */
export function whenReleased(act: () => void): void {
  if (!document.querySelector(":active")) return act();
  window.addEventListener("mouseup", () => setTimeout(act), { once: true });
}
