/*
 * Turns a period into a summary of the company's report, and lets the user pick such a period from
 * a menu. The menu offers fixed lengths, the last month and a range of one's own, for which a
 * dialog opens. The range chosen last is remembered in the service and fills that dialog the next
 * time.
 */
import dayjs, { type Dayjs } from "dayjs";
import { t } from "@/base/language/texts";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import type { SheetButton } from "@/ui/action-sheet/open-sheet";
import { VlActionSheetService } from "@/ui/action-sheet/vl-action-sheet.service";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { ReportDataService } from "./report-data.service";
import { type AdminStatisticSummary, summarize } from "./statistic-summary";

interface Period {
  start: Dayjs;
  end: Dayjs;
  /** Of the last so many days. */
  days?: number;
}

const LAST_DAYS = [7, 30, 90, 180, 365];

/**
 * Both ends are included later on, so 7 days back from today covers 8 calendar days. `days` is
 * kept to mark the entry in the menu.
 */
export const lastDays = (days: number): Period => ({
  start: dayjs().subtract(days, "day"),
  end: dayjs(),
  days,
});

/** How the company uses its app. */
export class AppAdminStatisticService {
  private readonly reports = inject(ReportDataService);
  private lastCustomPeriod: Period = lastDays(30);

  /** For all days from the start to the end, both included. */
  async getStatisticForPeriod({ start, end }: Period): Promise<AdminStatisticSummary> {
    const [first, last] = [start, end].map((day) => day.format("YYYY-MM-DD")) as [string, string];
    // A missing report becomes an empty one, which `summarize` still fills with the days of the
    // period. Other errors go on to the caller.
    const report = await this.reports.getStatistic(first, last).catch((error: unknown) => {
      // Nothing has happened yet.
      if (inject(ServerErrorService).notFound(error)) return {};
      throw error;
    });
    return summarize(report, start, end);
  }

  /** Asks for a period below the control that was clicked. */
  async showChoosePeriodActionSheet(event: Event, current?: Period): Promise<Period | undefined> {
    // The custom range answers with a promise, as its dialog comes after the tap; the others have
    // their period at once.
    type Choice = Period | Promise<Period | undefined>;
    const buttons: SheetButton<Choice>[] = [
      ...LAST_DAYS.map((days) => ({
        text: t("common.label.last-n-days", { days }),
        isSelected: days === current?.days,
        onTap: () => lastDays(days),
      })),
      { text: t("common.label.last-month"), onTap: lastMonth },
      { text: t("common.label.custom-range"), onTap: () => this.askForRange() },
    ];
    return await inject(VlActionSheetService).show({ buttons, position: "down" }, event);
  }

  private async askForRange(): Promise<Period | undefined> {
    const range = await inject(VlModalService).showChooseCustomTimeRange({
      titleAsTranslationKey: "common.label.custom-range",
      startDate: this.lastCustomPeriod.start,
      endDate: this.lastCustomPeriod.end,
      minDateOfStartDate: dayjs().subtract(5, "year"),
      maxDateOfStartDate: dayjs(),
    });
    // Cancelling keeps the remembered range.
    if (!range) return undefined;
    // Has no `days`, so no fixed entry is marked when this period is the current one.
    this.lastCustomPeriod = { start: range.startDate, end: range.endDate };
    return this.lastCustomPeriod;
  }
}

function lastMonth(): Period {
  // The day of the month doesn't matter: from 31 March this lands on the last day of February, and
  // the period runs from the first to the last of February.
  const month = dayjs().subtract(1, "month");
  return { start: month.startOf("month"), end: month.endOf("month") };
}
