import type { HttpHook, RequestOptions } from "./http-client";

const SECOND = 1000;
const MINUTE = 60 * SECOND;

/** Gives every request its time: uploads of files and raw data get more. */
export const timeoutHttpIntercept: HttpHook = {
  request(options) {
    options.timeout = timeoutOf(options);
  },
};

function timeoutOf({ data, responseType }: RequestOptions): number {
  if (data instanceof FormData) return 30 * MINUTE;
  if (responseType === "arraybuffer") return 5 * MINUTE;
  return 30 * SECOND;
}
