import { BaseUrl } from "@/base/requests/base-url";
import { HttpClient } from "@/base/requests/http-client";
import { inject } from "@/registry";
import type { ReportStatistic } from "./report-statistic";

/** The calls of the report service. */
export class ReportDataService {
  private readonly http = inject(HttpClient);

  /** Both days are included, as "YYYY-MM-DD". Rejects with 404 when there is no report. */
  getStatistic(start: string, end: string): Promise<ReportStatistic> {
    return this.http.get(`${BaseUrl.report}statistic`, { params: { start, end, query: "ALL" } });
  }
}
