import { isLocalItemOutdated } from "./local-items";
import { reportOnce } from "./report-once";
import { storedEntry } from "./stored-entry";
import { SIGN_IN_TOKEN } from "./stored-names";
import { openVlDatabase } from "./vl-database";

/** With the token, a sign-in begins and ends. */
export const signInToken = storedEntry<string>(SIGN_IN_TOKEN, {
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

export const isOfSignIn = (key: string) => key.startsWith(SIGN_INS);

/** Whether another window has ended this sign-in, or begun the next one. */
export const isSignInOver = () => isLocalItemOutdated(signInId.name);

const after = (prefix: string) => `${prefix}\uffff`;

export function keysUnder(prefix: string): IDBKeyRange {
  return IDBKeyRange.bound(prefix, after(prefix));
}

/** Removes what former sign-ins have left, also what a window has written that heard late of their end. */
export async function removeFormerSignIns(): Promise<void> {
  try {
    const database = await openVlDatabase();
    // What is stored now belongs to the next person.
    if (isSignInOver()) return;
    const own = inSignIn("");
    const formerOnes = own
      ? [
          IDBKeyRange.bound(SIGN_INS, own, false, true),
          IDBKeyRange.bound(after(own), after(SIGN_INS)),
        ]
      : [keysUnder(SIGN_INS)];
    await Promise.all(
      formerOnes.flatMap((keys) => [
        database.delete("items", keys),
        database.delete("cache", keys),
      ]),
    );
  } catch (error) {
    // The next start tries again.
    reportOnce("removing what a sign-in has left", error);
  }
}
