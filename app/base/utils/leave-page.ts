let isGoing = false;
addEventListener("pagehide", () => (isGoing = true));
addEventListener("pageshow", () => (isGoing = false));

/** Whether the page is being closed or left. What is sent now arrives, but nobody hears the answer any more. */
export const isPageGoing = (): boolean => isGoing;

/** Makes the browser ask before the page is reloaded or left, until the answered function is called. */
export function warnOnReloadPage(wouldLose = () => true): () => void {
  const ask = (event: Event) => wouldLose() && event.preventDefault();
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
