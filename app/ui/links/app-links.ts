import { BASE_CONFIG } from "@/config";

/** Where people reach the app in a browser. */
export function getWebOrigin(): string {
  return `https://${BASE_CONFIG.settings.webappHostname}`;
}

/** What the links to places in the app begin with that people copy and send. A route follows. */
export function getWebBaseUrl(): string {
  return `${getWebOrigin()}/#`;
}

/** Opens the installed app from the browser. */
export function openApp(): void {
  location.href = `${BASE_CONFIG.settings.customUrlScheme}://`;
}

/** Whether a link leads into the app, wherever the app runs now. */
export function isInternalAppLink(address: string): boolean {
  return /^\/?#\//.test(address) || origins().some((origin) => address.startsWith(`${origin}/`));
}

/** Whether an address is the app's own, and names neither a place in it nor a file on its host. */
export function isAppItself(address: string): boolean {
  return origins().some((origin) => address === origin || address === `${origin}/`);
}

/**
 * Takes the origin off every address of a place in the app, so that the place opens where the app
 * runs already. With `inHref`, only off those that are links of a rich text.
 */
export function removeInternalAppLinkDomain(text: string, inHref = false): string {
  const before = inHref ? 'href="' : "";
  return origins().reduce(
    (shorter, origin) => shorter.replaceAll(`${before}${origin}/#/`, `${before}#/`),
    text,
  );
}

const origins = () => [getWebOrigin(), location.origin];
