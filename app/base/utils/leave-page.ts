/** Makes the browser ask before the page is reloaded or left, until the answered function is called. */
export function warnOnReloadPage(): () => void {
  const ask = (event: Event) => event.preventDefault();
  addEventListener("beforeunload", ask);
  return () => removeEventListener("beforeunload", ask);
}

/** Keeps the browser's back button from leaving the page, until the answered function is called. */
export function disableBackButton(): () => void {
  const stay = () => history.pushState(history.state, "");
  stay();
  addEventListener("popstate", stay);
  return () => removeEventListener("popstate", stay);
}

/**
 * Calls when the page may be gone in a moment: reloaded, closed, or behind another app. It comes before
 * what is stored is written.
 */
export function beforePageGoes(callback: () => void): () => void {
  const events = ["pagehide", "visibilitychange"];
  for (const event of events) addEventListener(event, callback, true);
  return () => events.forEach((event) => removeEventListener(event, callback, true));
}
