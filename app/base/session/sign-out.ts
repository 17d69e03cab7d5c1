import { appEvents } from "@/base/events/app-events";

/** Calls as soon as nobody is signed in any more: what is open closes. The screen and the token are still there. */
export function onSignOut(listener: () => void): () => void {
  return appEvents.on("user:sign-out", listener);
}

/** Calls when the signed-out screen stands: whoever holds a user's data lets go of it. */
export function afterSignOut(listener: () => void): () => void {
  return appEvents.on("user:signout", listener);
}
