import type { HttpHook, RequestOptions } from "./http-client";

const SECOND = 1000;
const MINUTE = 60 * SECOND;

/** Gives every request its time, unless it has one of its own. A picture that hangs must not hold up all files behind it. */
export const timeoutHttpIntercept: HttpHook = {
  request(options) {
    options.timeout ??= timeoutOf(options);
  },
};

function timeoutOf({ url, data, responseType }: RequestOptions): number {
  const isPicture = url.includes("/image") && !url.endsWith("/multipart");
  if (data instanceof FormData) return (isPicture ? 2 : 30) * MINUTE;
  if (responseType === "arraybuffer" || responseType === "blob") return 5 * MINUTE;
  return 30 * SECOND;
}
