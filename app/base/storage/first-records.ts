import type { StoredRecord, StoreName } from "./vl-database";

export interface FirstRecords {
  /** Nothing where there is no database yet. */
  reading: Promise<Partial<Record<StoreName, StoredRecord[]>> | undefined>;
  /** What has come here and was not heard yet is newer. */
  otherWindows: BroadcastChannel;
}

declare global {
  interface Window {
    /** It goes as soon as another window has written something. */
    firstRecords?: FirstRecords;
  }
}

/** All that the host page has read for this start, before there was any code of the app. */
export function takeFirstRecords(): FirstRecords | undefined {
  const first = window.firstRecords;
  delete window.firstRecords;
  return first;
}
