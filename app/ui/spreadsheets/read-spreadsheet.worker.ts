/*
 * Parses the file it is sent away from the page and answers with one message, the sheet or the
 * problem, so that failures arrive as plain data too.
 */
import { parseSpreadsheet } from "./parse-spreadsheet";
import { type ReadSheet, UnreadableSpreadsheet } from "./read-spreadsheet";

export type ReadAnswer = { sheet: ReadSheet } | Pick<UnreadableSpreadsheet, "problem">;

addEventListener("message", async ({ data }: MessageEvent<Blob>) => {
  postMessage(await read(data));
});

async function read(file: Blob): Promise<ReadAnswer> {
  try {
    return { sheet: await parseSpreadsheet(await file.arrayBuffer()) };
  } catch (error) {
    // Other errors, such as a quotation without an end, count as damage.
    return { problem: error instanceof UnreadableSpreadsheet ? error.problem : "damaged" };
  }
}
