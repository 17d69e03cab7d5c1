/*
 * Loads the summary of a period on construction and again whenever another one is chosen. All
 * loads go through one `LatestQuestion`, so a late answer to an older period can't replace a newer
 * one.
 */
import { markRaw } from "vue";
import { LatestQuestion } from "@/base/requests/latest-question";
import { Controller } from "@/controller";
import { inject } from "@/registry";
import { AppAdminStatisticService, lastDays } from "./app-admin-statistic.service";
import type { AdminStatisticSummary } from "./statistic-summary";

/** Figures of a period. Those of the former one stay until the new ones are there. */
export class AppAdminStatisticsController extends Controller {
  private readonly statistics = inject(AppAdminStatisticService);
  private readonly question = new LatestQuestion();

  period = lastDays(30);
  summary?: AdminStatisticSummary;

  constructor() {
    super();
    void this.load();
  }

  get errorGettingStatistic(): boolean {
    // While a new try is running, the failure of the last one is not shown.
    return this.question.hasFailed && !this.question.isOpen;
  }

  async choosePeriod(event: Event): Promise<void> {
    const period = await this.statistics.showChoosePeriodActionSheet(event, this.period);
    if (period) await this.load(period);
  }

  async load(period = this.period): Promise<void> {
    // Set before the answer, so the menu marks the new choice while the old figures are still on
    // show.
    this.period = period;
    const summary = await this.question.ask(() => this.statistics.getStatisticForPeriod(period));
    // `markRaw` keeps Vue from wrapping the many days in reactive proxies; the summary is replaced
    // as a whole.
    if (summary) this.summary = markRaw(summary);
  }
}
