/*
 * Checks how the statistics controller copes with answers that come late, fail or find no report.
 * Requests to the report service are collected in `questions` and stay open until a test answers
 * or fails them, which lets it decide their order. The real statistic service runs in between, so
 * its menu and its handling of a 404 are covered as well.
 */
import dayjs from "dayjs";
import { beforeEach, expect, test, vi } from "vitest";
import { RequestFailure } from "@/base/requests/http-client";
import { provide } from "@/registry";
import { VlActionSheetService } from "@/ui/action-sheet/vl-action-sheet.service";
import { AppAdminStatisticsController } from "./app-admin-statistics.controller";
import { ReportDataService } from "./report-data.service";
import type { ReportStatistic } from "./report-statistic";

interface Question {
  days: number;
  answer: (report: ReportStatistic) => void;
  fail: (error: unknown) => void;
}
const questions: Question[] = [];
/** The menu of periods begins with these. */
const LAST_DAYS = [7, 30, 90];

beforeEach(() => {
  questions.length = 0;
  provide(ReportDataService, {
    // Counts both ends, so "last 7 days" shows up as 8.
    getStatistic: (start, end) =>
      new Promise((answer, fail) =>
        questions.push({ days: dayjs(end).diff(start, "day") + 1, answer, fail }),
      ),
  });
});

/** Taps the period in its menu. */
async function choose(vm: AppAdminStatisticsController, days: number): Promise<Question> {
  // Takes the place of the menu and taps the button at the same position: 90 is the third.
  const tap = vi.fn(async ({ buttons }) => buttons[LAST_DAYS.indexOf(days)].onTap());
  provide(VlActionSheetService, { show: tap });
  const { length } = questions;
  // Not awaited, since it ends only after the report is answered. The new entry in `questions` is
  // the sign that the request is out.
  void vm.choosePeriod(new Event("click"));
  await vi.waitFor(() => expect(questions).toHaveLength(length + 1));
  return questions.at(-1)!;
}

const failure = (status: number) => new RequestFailure(status, undefined, {}, {} as never);

test("the period that was chosen last is shown, whichever answer comes last", async () => {
  const vm = new AppAdminStatisticsController();
  const week = await choose(vm, 7);
  const quarter = await choose(vm, 90);
  // The first request, of 31 days, comes from the constructor.
  expect(questions.map(({ days }) => days)).toEqual([31, 8, 91]);
  quarter.answer({ countActiveUsers: 90 });
  await vi.waitFor(() => expect(vm.summary?.countActiveUsers).toBe(90));
  week.answer({ countActiveUsers: 7 });
  // Lets the late answer work its way through before checking that it has changed nothing.
  await new Promise((resolve) => setTimeout(resolve));
  expect(vm.summary?.countActiveUsers).toBe(90);
  expect(vm.period.days).toBe(90);
});

test("an error goes with the next try, and no report is none", async () => {
  const vm = new AppAdminStatisticsController();
  questions[0]!.fail(failure(500));
  await vi.waitFor(() => expect(vm.errorGettingStatistic).toBe(true));
  const week = await choose(vm, 7);
  // The new request is still open here: asking again is enough to clear the error.
  expect(vm.errorGettingStatistic).toBe(false);
  week.fail(failure(404));
  await vi.waitFor(() => expect(vm.summary?.days).toHaveLength(8));
  expect(vm.errorGettingStatistic).toBe(false);
});
