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

/** What the host page has read while the code of the app was loading. It serves one start. */
export function takeFirstRecords(): FirstRecords | undefined {
  const first = window.firstRecords;
  delete window.firstRecords;
  return first;
}
