import type { ReadAnswer } from "./read-spreadsheet.worker";

/** A sheet that somebody has made elsewhere. */
export interface ReadSheet {
  /** What its first row says. */
  columns: string[];
  /** A text for each column, empty where the cell is. Rows without any are missing. */
  rows: string[][];
}

type Problem = "protected" | "old" | "too large" | "empty" | "damaged";

export class UnreadableSpreadsheet extends Error {
  constructor(readonly problem: Problem) {
    super(`This file can't be read as a spreadsheet: it is ${problem}`);
  }
}

const LARGEST_FILE = 50 * 1024 * 1024;
const LONGEST_READING = 60_000;

/** Reads the first sheet of a workbook, or a table that is written as text, beside the page. */
export function readSpreadsheet(file: Blob): Promise<ReadSheet> {
  if (file.size > LARGEST_FILE) return Promise.reject(new UnreadableSpreadsheet("too large"));
  const worker = new Worker(new URL("./read-spreadsheet.worker.ts", import.meta.url), {
    type: "module",
  });
  return new Promise<ReadSheet>((resolve, reject) => {
    const fail = (problem: Problem) => reject(new UnreadableSpreadsheet(problem));
    const tooLong = setTimeout(() => fail("too large"), LONGEST_READING);
    worker.onmessage = ({ data }: MessageEvent<ReadAnswer>) => {
      clearTimeout(tooLong);
      if ("sheet" in data) resolve(data.sheet);
      else fail(data.problem);
    };
    worker.onerror = () => {
      clearTimeout(tooLong);
      fail("damaged");
    };
    worker.postMessage(file);
  }).finally(() => worker.terminate());
}
