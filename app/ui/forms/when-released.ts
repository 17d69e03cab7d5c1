/**
 * For what moves the page when a field is left, such as a new message. While somebody is clicking elsewhere, it
 * waits: the click would miss.
 */
export function whenReleased(act: () => void): void {
  if (!document.querySelector(":active")) return act();
  const press = new AbortController();
  const end = () => {
    press.abort();
    setTimeout(act);
  };
  // A press that becomes a scroll or a drag is cancelled, and has no release.
  for (const ending of ["mouseup", "pointercancel"]) {
    addEventListener(ending, end, { signal: press.signal });
  }
}
