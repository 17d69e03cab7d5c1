import { inTime } from "./in-time";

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

const unfinished: Promise<unknown>[] = [];

/** For what would be lost, and needs no more than a moment: a page that is reloaded unasked waits for it. */
export function finishBeforeReload(work: Promise<unknown>): void {
  unfinished.push(work);
}

/** For a page whose sign-in is over: whoever was asked could stay, and would still see it all. */
export async function reloadUnasked(): Promise<void> {
  isUnasked = true;
  if (unfinished.length > 0) {
    await inTime(3000, Promise.allSettled(unfinished)).catch(() => undefined);
  }
  location.reload();
}

/** Keeps the browser's back button from leaving the page, until the answered function is called. */
export function disableBackButton(): () => void {
  const stay = () => history.pushState(history.state, "");
  stay();
  addEventListener("popstate", stay);
  return () => removeEventListener("popstate", stay);
}
