/*
 * Checks the figures from the raw report to the finished chart: the moving average by itself, the
 * days that `summarize` fills in, the shares of the newest day, and the counting of messages.
 * Where labels matter, the summary's days go through `makeChart`, with the real English texts.
 * Many reports here leave out parts on purpose, to show that missing data counts as zero.
 */
import dayjs from "dayjs";
import { beforeAll, expect, test } from "vitest";
import { setTable, useTables } from "@/base/language/texts";
import english from "../../../../public/i18n/json/ui-en.json";
import { movingAverage } from "./moving-average";
import type { ReportStatisticDay } from "./report-statistic";
import { makeChart } from "./statistic-charts";
import { summarize } from "./statistic-summary";

// Chart labels are looked up in the text table, so it has to be in use before the first chart is
// made.
beforeAll(async () => {
  setTable("en", english);
  await useTables(["en"]);
});

const period = (start: string, end: string) => [dayjs(start), dayjs(end)] as const;
/**
 * The outer counts are what happened on the day and stay the same; the parameters set how things
 * stood at its end.
 */
const users = (confirmedCount: number, invitedCount: number, languageCount = {}) => ({
  activeCount: 5,
  confirmedCount: 1,
  invitedCount: 2,
  summary: {
    confirmedCount,
    invitedCount,
    languageCount,
    dailyReportOnCount: 1,
    notSearchableOnCount: 1,
  },
});

test.each([
  { length: 20, averages: { 0: 4, 10: 10, 19: 15 } },
  // A tenth of the days reaches one more back than forward.
  { length: 91, averages: { 40: 39.5, 90: 85 } },
])("the average of $length days that rise by one", ({ length, averages }) => {
  // Each value equals its index, so an average is the middle of the days it covers. Of 20 days,
  // the first covers 0 to 8, which gives 4. Of 91 days, the reach is 9.1: day 40 covers 30 to 49,
  // which gives 39.5.
  const smooth = movingAverage(Array.from({ length }, (_, index) => index));
  expect(smooth).toHaveLength(length);
  for (const [index, average] of Object.entries(averages)) expect(smooth[+index]).toBe(average);
});

test("a period has a place for each of its days, also when the report starts later or is empty", () => {
  // The clocks change on 29 March.
  const march = period("2026-03-27T23:30", "2026-04-02T00:10");
  // The report begins on the third day after the start, so three empty days go in front. None are
  // added behind its newest day, 31 March. The values 1 and 2 are the day's own counts, not the
  // totals passed to `users`.
  const late = summarize(
    { days: [{ date: "2026-03-30T00:00:00Z", userSummary: users(2, 1) }, { date: "2026-03-31" }] },
    ...march,
  );
  expect(makeChart("userChart", late.days)).toEqual({
    kind: "lines",
    labels: ["27. Mar", "28. Mar", "29. Mar", "30. Mar", "31. Mar"],
    series: [
      { label: "Newly Registered Users", values: [0, 0, 0, 1, 0] },
      { label: "Newly Invited Users", values: [0, 0, 0, 2, 0] },
    ],
  });
  // Little more than five times 24 hours lie between the two moments, yet they touch seven
  // calendar days.
  expect(summarize({}, ...march).days).toHaveLength(7);
  const inTime = summarize({ days: [{ date: "2026-03-27" }] }, ...march);
  expect(inTime.days).toHaveLength(1);
});

test("shares of all people are rounded, and nothing where there is nobody", () => {
  const newest = (day: ReportStatisticDay) =>
    summarize({ days: [day] }, ...period(day.date, day.date)).userStatisticForNewestDay;
  // 2 confirmed and 1 invited make 3 people, so activation is 2 of 3, or 67. One person can't be
  // found in the directory, which leaves 2 of 3 again. Languages keep one decimal place.
  expect(newest({ date: "2026-03-01", userSummary: users(2, 1, { en: 1, de: 2 }) })).toMatchObject({
    allUsersCount: 3,
    degreeOfActivation: 67,
    degreeOfListedInUserdirectory: 67,
    degreeOfChannelPushOn: 0,
    degreeOfLanguages: { en: 33.3, de: 66.7 },
  });
  // With nobody to divide by, the shares must be 0 and not NaN.
  expect(newest({ date: "2026-03-01" })).toMatchObject({
    allUsersCount: 0,
    degreeOfActivation: 0,
    degreeOfListedInUserdirectory: 0,
  });
});

test("files and pictures don't count as messages, in the sum and in its average", () => {
  const messageSummary = {
    textSentCount: 2,
    voiceSentCount: 1,
    docSentCount: 0,
    imageSentCount: 5,
  };
  const days = [{ date: "2026-03-01", messageSummary }, { date: "2026-03-02" }];
  const summary = summarize({ days }, ...period("2026-03-01", "2026-03-02"));
  // 2 texts and 1 voice message; the 5 images are left out.
  expect(summary.collaborationStatisticForPeriod.messagesSentInPeriod).toBe(3);
  const { series } = makeChart("messageSentChart", summary.days);
  // The last row is the average: both days lie within each other's reach, so 3 and 0 give 1.5
  // twice.
  expect(series.map(({ values }) => values)).toEqual([
    [2, 0],
    [1, 0],
    [0, 0],
    [5, 0],
    [1.5, 1.5],
  ]);
  expect(series.at(-1)).toMatchObject({ label: "Total Messages Moving Average", isAverage: true });
});
