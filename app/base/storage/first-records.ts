import { inTime } from "@/base/utils/in-time";
import { LONGEST_WAIT, type StoredRecord, type StoreName } from "./vl-database";

interface FirstRecords {
  /** Nothing where there is no database yet. */
  reading: Promise<Record<StoreName, StoredRecord[]> | undefined>;
  otherWindows: BroadcastChannel;
}

declare global {
  interface Window {
    /** It goes as soon as another window has written something. */
    firstRecords?: FirstRecords;
  }
}

/** All that the host page has read for this start, before there was any code of the app. */
export async function takeFirstRecords() {
  const first = window.firstRecords;
  if (!first) return undefined;
  const records = await inTime(LONGEST_WAIT, first.reading);
  const areLatest = window.firstRecords === first;
  delete window.firstRecords;
  first.otherWindows.close();
  return areLatest ? records : undefined;
}
