let isGoing = false;
addEventListener("pagehide", () => (isGoing = true));
addEventListener("pageshow", () => (isGoing = false));

/** Whether the page is being closed or left. What is sent now arrives, but nobody hears the answer any more. */
export const isPageGoing = (): boolean => isGoing;

/** Answers nothing where the page is closed before: what is to be sent then cannot wait any longer. */
export async function whilePageStays<T>(answer: Promise<T>): Promise<T | undefined> {
  if (isGoing) return undefined;
  const waiting = new AbortController();
  const going = new Promise<undefined>((resolve) =>
    addEventListener("pagehide", () => resolve(undefined), { signal: waiting.signal }),
  );
  return Promise.race([answer, going]).finally(() => waiting.abort());
}

let isUnasked = false;

/** Makes the browser ask before the page is reloaded or left, until the answered function is called. */
export function warnOnReloadPage(wouldLose = () => true): () => void {
  const ask = (event: Event) => !isUnasked && wouldLose() && event.preventDefault();
  addEventListener("beforeunload", ask);
  return () => removeEventListener("beforeunload", ask);
}

/** For mail and the telephone, which have programs of their own: browsers take that for leaving the page. */
export function openBesidePage(address: string): void {
  isUnasked = true;
  location.href = address;
  isUnasked = false;
}

/** For a page whose sign-in is over: whoever was asked could stay, and would still see it all. */
export function reloadUnasked(): void {
  isUnasked = true;
  location.reload();
}

/** Keeps the browser's back button from leaving the page, until the answered function is called. */
export function disableBackButton(): () => void {
  const stay = () => history.pushState(history.state, "");
  stay();
  addEventListener("popstate", stay);
  return () => removeEventListener("popstate", stay);
}
