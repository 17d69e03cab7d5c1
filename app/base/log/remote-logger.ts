import { Config } from "@/config";
import { errorReports, type ReportLevel } from "./error-reports";

/**
 * How services and screens report what went wrong: their name, a colon and what failed. It never
 * fails its caller, and never writes what people typed or signed in with. A report keeps the name by
 * which it is known, also where another service has taken over the work: the calls that have led to it
 * go with it. In a build they have the names of methods, but not those of classes and files.
 */
export const vlRemoteLogger = {
  info: (text: string) => log("info", text),
  warn: (text: string) => log("warning", text),
  error: (text: string, error?: unknown) =>
    log("error", error === undefined ? text : `${text} - Error: ${describe(error)}`),
};

function log(level: ReportLevel, text: string): void {
  if (Config.errorReportInitialized) errorReports.sendMessage(level, text, new Error().stack);
}

/** An error as text. A failed request describes itself, without its body and token. */
function describe(error: unknown): string {
  try {
    if (error instanceof Error && !("toJSON" in error)) return error.stack ?? String(error);
    return JSON.stringify(error, null, 2) ?? String(error);
  } catch {
    return String(error);
  }
}
