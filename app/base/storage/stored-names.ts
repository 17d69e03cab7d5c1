/**
 * Under these names the host page finds what the app has stored, before there is any code of the app. This
 * file needs no other, so that it stands in the page itself.
 */
export const LOCAL_PREFIX = "vl-";
export const DATABASE = "vl-db";
/** On it, windows tell each other what they have written. */
export const WINDOWS_CHANNEL = "vl-storage";

export const SIGN_IN_TOKEN = "auth_token";
export const LAST_COMPANY = "lastUsedTenantProperties";
/** The colours of the bar, and whether the app is dark. */
export const FIRST_STYLES = "firstStyles";
export const APPEARANCE = "appearance";

/** An item as it is now: the entries of this window hear late of what others write. */
export function readLocalItem<T>(name: string): T | undefined {
  try {
    return JSON.parse(localStorage.getItem(LOCAL_PREFIX + name) ?? "null") ?? undefined;
  } catch {
    // Whoever forbids cookies forbids this too.
    return undefined;
  }
}
