import { appEvents } from "@/base/events/app-events";
import { generateUuid } from "@/base/utils/generate-uuid";
import { inTime } from "@/base/utils/in-time";
import { takeFirstRecords } from "./first-records";
import { leaveLastWords, readLastWords, takeLastWords } from "./last-words";
import { followOtherWindows } from "./other-windows";
import { readDatabase, readLate, readLocalStorage } from "./reading";
import { reportOnce } from "./report-once";
import { removeFormerSignIns, signInId, signInToken } from "./sign-in-entries";
import { isOfDevice, liveData, storedData, withoutNoting } from "./stored-entry";
import { LONGEST_WAIT } from "./vl-database";
import { cached, kept } from "./writing";

declare module "@/base/events/app-events" {
  interface AppEvents {
    /** All entries are there. Files that are read at the start have begun before that. */
    "storage:opened": void;
    /** The page may be gone in a moment. What somebody holds back is stored now, or never. */
    "storage:last-chance": void;
  }
}

let removal: Promise<unknown> = Promise.resolve();

/** Brings the entries back at the start, and lets them go. Who owns one declares it: `storedEntry`. */
export const vlStorage = {
  /** Reads everything that was stored. Start-up waits for it before it makes the first service. */
  async load(): Promise<void> {
    readLocalStorage();
    const lastWords = readLastWords();
    const first = takeFirstRecords();
    const reading = readDatabase(first?.reading);
    followOtherWindows(share(reading), first?.otherWindows);
    await reading.catch((error) => reportOnce("reading the database", error));
    if (signInToken.value) {
      // The version before had none.
      signInId.value ??= generateUuid();
      removal = removeFormerSignIns();
    } else this.forgetSignIn();
    takeLastWords(lastWords);
    appEvents.emit("storage:opened");
  },

  /** Removes all that belongs to the sign-in that has ended. */
  forgetSignIn(): void {
    withoutNoting(() => {
      for (const name of Object.keys(storedData)) if (!isOfDevice(name)) delete liveData[name];
    });
    signInId.value = undefined;
    removal = removeFormerSignIns();
  },

  /** Writes what still waits, at once. */
  async flush(): Promise<void> {
    const work = Promise.all([kept.flush(), cached.flush(), removal]);
    await inTime(LONGEST_WAIT, work).catch((error) => reportOnce("writing all", error));
  },
};

/** Who has not read what is there must not write over it. */
async function share(reading: Promise<unknown>): Promise<void> {
  await reading.catch(readLate);
  for (const writer of [kept, cached]) writer.start();
}

addEventListener("pagehide", () => {
  appEvents.emit("storage:last-chance");
  leaveLastWords();
});
document.addEventListener("visibilitychange", () => {
  if (document.visibilityState !== "hidden") return;
  appEvents.emit("storage:last-chance");
  void vlStorage.flush();
});
