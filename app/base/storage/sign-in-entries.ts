import { readLocalItem } from "./local-items";
import { reportOnce } from "./report-once";
import { storedEntry } from "./stored-entry";
import { openVlDatabase } from "./vl-database";

/** With the token, a sign-in begins and ends. */
export const signInToken = storedEntry<string>("auth_token", {
  outlivesSignOut: true,
  isOfWindow: true,
});

/**
 * All that belongs to a sign-in is stored under its id: whoever signs in next, and windows that have
 * not heard of it yet, can't touch each other's entries.
 */
export const signInId = storedEntry<string>("signInId", {
  outlivesSignOut: true,
  isOfWindow: true,
});

const SIGN_INS = "signIn/";

/** The key in the database; nothing when nobody is signed in. */
export function inSignIn(place: string): string | undefined {
  return signInId.value && `${SIGN_INS}${signInId.value}/${place}`;
}

/** The id of the sign-in to which a key belongs. What belongs to the device has none. */
export function signInOf(key: string): string | undefined {
  return key.startsWith(SIGN_INS) ? key.split("/")[1] : undefined;
}

export function keysUnder(prefix: string): IDBKeyRange {
  return IDBKeyRange.bound(prefix, `${prefix}\uffff`);
}

/** Removes what a sign-in has left, unless it is the one that holds at this moment. */
export async function removeSignIn(id: string): Promise<void> {
  if (id === readLocalItem(signInId.name)) return;
  try {
    const database = await openVlDatabase();
    const keys = keysUnder(`${SIGN_INS}${id}/`);
    await Promise.all([database.delete("items", keys), database.delete("cache", keys)]);
  } catch (error) {
    // The next start without a sign-in tries again.
    reportOnce("removing what a sign-in has left", error);
  }
}
