import { learnKind, liveData, plain, storedEntry } from "./stored-entry";

/** What nobody can load again. Named here: the code of their owners may not be there when a sign-in ends. */
const WRITTEN = ["newMessage", "unsavedMessages", "unansweredCreations"];

interface LeftBehind {
  userId: string;
  entries: Record<string, unknown>;
}

/** What somebody had written when the back end ended his sign-in. It waits here until the next one. */
const leftBehind = storedEntry<LeftBehind>("leftBehind", { outlivesSignOut: true });

export function leaveBehind(userId: string): void {
  const entries = Object.fromEntries(
    WRITTEN.flatMap((name) => {
      const value = plain(liveData[name]);
      return value === undefined ? [] : [[name, value]];
    }),
  );
  leftBehind.value = Object.keys(entries).length > 0 ? { userId, entries } : undefined;
}

/** Gives a person back what is his own. What anybody else has left is deleted. */
export function takeBack(userId: string | undefined): void {
  const left = plain(leftBehind.value);
  if (!left) return;
  leftBehind.value = undefined;
  if (left.userId !== userId) return;
  for (const [name, value] of Object.entries(left.entries)) {
    learnKind(name, "sign-in");
    liveData[name] = value;
  }
}
