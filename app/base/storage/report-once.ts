import { vlRemoteLogger } from "@/base/log/remote-logger";

const reported = new Set<string>();

/** Where the browser keeps nothing for the app, every change would fill the log. */
export function reportOnce(what: string, error: unknown): void {
  if (reported.has(what)) return;
  reported.add(what);
  vlRemoteLogger.error(`vlStorage: Error ${what}`, error);
}
