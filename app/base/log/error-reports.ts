import { Config, ENV } from "@/config";

export type ReportLevel = "info" | "warning" | "error";

interface Report {
  level: ReportLevel;
  message: string;
  stack?: string;
}

/** How many reports one run of the app sends at most: a failure in a loop must not flood anybody. */
const MOST_REPORTS = 200;

const context = {
  release: Config.AppVersion,
  tags: {} as Record<string, string>,
  extra: {} as Record<string, string>,
  userId: undefined as string | undefined,
};
let sent = 0;

/** The client of the error-report service. Without an address it sends nothing. */
export const errorReports = {
  /** From here on, uncaught exceptions of the page are reported. */
  install(): void {
    addEventListener("error", (event) => this.sendException(event.error ?? event.message));
    addEventListener("unhandledrejection", (event) => this.sendException(event.reason));
  },

  setTags(tags: Record<string, string>): void {
    Object.assign(context.tags, tags);
  },

  setExtra(extra: Record<string, string>): void {
    Object.assign(context.extra, extra);
  },

  setUser(userId: string | undefined): void {
    context.userId = userId;
  },

  sendMessage(level: ReportLevel, message: string, stack?: string): void {
    send({ level, message, stack });
  },

  sendException(error: unknown): void {
    const { message, stack } = error instanceof Error ? error : new Error(String(error));
    send({ level: "error", message, stack });
  },
};

function send(report: Report): void {
  // eslint-disable-next-line no-console -- developers read it there
  if (import.meta.env.DEV) console.warn(report.level, report.message, report.stack ?? "");
  // A night without a connection must not use them all up.
  if (!ENV.errorReportUrl || !navigator.onLine || sent >= MOST_REPORTS) return;
  sent++;
  // Sent past the app's own request client, whose failures would be reported in turn.
  void fetch(ENV.errorReportUrl, {
    method: "POST",
    headers: { "Content-Type": "application/json" },
    body: withoutToken(JSON.stringify({ ...report, ...context })),
    keepalive: true,
  }).catch(() => undefined);
}

/** The sign-in token also stands in addresses, such as those of pictures and of the chat. */
function withoutToken(text: string): string {
  return text.replace(/(X-AUTH-TOKEN=)[^&\s"\\]+/gi, "$1<removed>");
}
