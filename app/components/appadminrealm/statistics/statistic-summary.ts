/*
 * Turns a report, a list of days with optional partial counts, into the flat numbers that the
 * statistics pages show. The newest day alone supplies the standing figures such as totals and
 * percentages, while the figures for the period are added up over all reported days. Anything the
 * report leaves out counts as 0, so readers of the summary need no checks of their own. The days
 * handed on for the charts are filled up at the front, so that they begin with the period even if
 * the report begins later.
 */
import dayjs, { type Dayjs } from "dayjs";
import type { ReportStatistic, ReportStatisticDay } from "./report-statistic";
import { countEvents, countMessages } from "./statistic-charts";

/** What the pages show of a report: how things stand on its newest day, and what happened in the period. */
export interface AdminStatisticSummary {
  /**
   * These shapes are taken from the functions that build them, so a figure added to one of those
   * functions appears here by itself.
   */
  userStatisticForNewestDay: ReturnType<typeof summarizeUsers>;
  collaborationStatisticForNewestDay: ReturnType<typeof summarizeCollaboration>;
  countActiveUsers: number;
  userStatisticForPeriod: ReturnType<typeof sumUsers>;
  collaborationStatisticForPeriod: ReturnType<typeof sumCollaboration>;
  communicationStatisticForPeriod: ReturnType<typeof sumCommunication>;
  /** Every day of the period, for the charts. */
  days: ReportStatisticDay[];
}

/** Both days are included. */
export function summarize(
  { days = [], countActiveUsers = 0 }: ReportStatistic,
  start: Dayjs,
  end: Dayjs,
): AdminStatisticSummary {
  // This relies on the report listing its days from oldest to newest. An empty report gives
  // undefined, and both summaries of the newest day then consist of zeros.
  const newest = days.at(-1);
  return {
    userStatisticForNewestDay: summarizeUsers(newest),
    collaborationStatisticForNewestDay: summarizeCollaboration(newest),
    countActiveUsers,
    userStatisticForPeriod: sumUsers(days),
    collaborationStatisticForPeriod: sumCollaboration(days),
    communicationStatisticForPeriod: sumCommunication(days),
    days: [...daysBefore(days[0], start, end), ...days],
  };
}

/** A report begins when the company got its app, which may be later than the period. */
function daysBefore(
  first: ReportStatisticDay | undefined,
  start: Dayjs,
  end: Dayjs,
): ReportStatisticDay[] {
  // The day as it is written, in whatever time zone.
  const last = first ? dayjs(first.date.slice(0, 10)).subtract(1, "day") : end;
  // With a start of 1 March and a first reported day of 4 March, last is 3 March and the result
  // holds the 1st, 2nd and 3rd. Without a reported day the whole period is filled, its end
  // included.
  const days: ReportStatisticDay[] = [];
  // Comparing whole days keeps the last day in, whatever time of day either value carries. If the
  // report begins on or before the start, the loop does not run at all.
  for (let day = start.startOf("day"); !day.isAfter(last, "day"); day = day.add(1, "day")) {
    // Only the date is set. Missing counts mean that nothing is known of the day.
    days.push({ date: day.format("YYYY-MM-DD") });
  }
  return days;
}

/**
 * Shares are measured against confirmed and invited users together, not against the confirmed ones
 * alone.
 */
function summarizeUsers(day?: ReportStatisticDay) {
  const users = day?.userSummary?.summary;
  const targets = day?.notificationTargetSummary;
  const { confirmedCount = 0, invitedCount = 0, notSearchableOnCount = 0 } = users ?? {};
  const all = confirmedCount + invitedCount;
  // 30 confirmed and 10 invited users make 40 in all, so the activation is 30 / 40, or 75. Without
  // users the answer is 0, where the division would give NaN.
  const percent = (count = 0) => (all ? Math.round((count / all) * 100) : 0);
  // Keeps one decimal place: 1 of 3 users gives 333.33, rounded to 333, and so 33.3.
  const exactPercent = (count: number) => (all ? Math.round(((10 * count) / all) * 100) / 10 : 0);
  return {
    confirmedUsersCount: confirmedCount,
    invitedUsersCount: invitedCount,
    allUsersCount: all,
    degreeOfActivation: percent(confirmedCount),
    degreeOfDailyReportOn: percent(users?.dailyReportOnCount),
    degreeOfListedInUserdirectory: percent(all - notSearchableOnCount),
    degreeOfPrivateGroupEmailOn: percent(targets?.privateGroupEmailOn),
    degreeOfPrivateGroupPushOn: percent(targets?.privateGroupPushOn),
    degreeOfChannelEmailOn: percent(targets?.channelEmailOn),
    degreeOfChannelPushOn: percent(targets?.channelPushOn),
    degreeOfLanguages: Object.fromEntries(
      Object.entries(users?.languageCount ?? {}).map(([code, count]) => [
        code,
        exactPercent(count),
      ]),
    ),
  };
}

function summarizeCollaboration(day?: ReportStatisticDay) {
  const groups = day?.groupSummary?.summary;
  const events = day?.eventSummary?.summary;
  return {
    privateGroupCount: groups?.privateCount ?? 0,
    oneToOneChatCount: groups?.rapidCount ?? 0,
    upcomingEventFinalizedCount: events?.fixCount ?? 0,
    upcomingEventPollCount: events?.pollCount ?? 0,
  };
}

/**
 * The counts read here lie directly on a day's userSummary and belong to that day. Those in its
 * nested summary are standing totals and must not be added up over days.
 */
function sumUsers(days: ReportStatisticDay[]) {
  return {
    newlyConfirmedUsersInPeriod: sum(days, (day) => day.userSummary?.confirmedCount),
    newlyInvitedUsersInPeriod: sum(days, (day) => day.userSummary?.invitedCount),
  };
}

/**
 * Messages and events are counted by the functions of the charts module, so that a change to what
 * counts as either has to be made only there.
 */
function sumCollaboration(days: ReportStatisticDay[]) {
  return {
    messagesSentInPeriod: sum(days, countMessages),
    allEventsPublishedInPeriod: sum(days, countEvents),
    finalizedEventsPublishedInPeriod: sum(days, (day) => day.eventSummary?.fixPublishedCount),
    pollEventsPublishedInPeriod: sum(days, (day) => day.eventSummary?.pollPublishedCount),
    newGroupsInPeriod: sum(days, (day) => day.groupSummary?.privateCreatedCount),
    newOneToOneChatsInPeriod: sum(days, (day) => day.groupSummary?.rapidCreatedCount),
  };
}

function sumCommunication(days: ReportStatisticDay[]) {
  return {
    articlesPublishedInPeriod: sum(days, (day) => day.channelSummary?.articlePublishedCount),
    articleReadsInPeriod: sum(days, (day) => day.channelSummary?.readCount),
    articleCommentsInPeriod: sum(days, (day) => day.channelSummary?.commentCount),
    articleLikesInPeriod: sum(days, (day) => day.channelSummary?.reactionCount),
  };
}

/**
 * A day without the wanted count adds 0, so one gap does not turn the whole total into NaN.
 */
function sum(
  days: ReportStatisticDay[],
  read: (day: ReportStatisticDay) => number | undefined,
): number {
  return days.reduce((total, day) => total + (read(day) ?? 0), 0);
}
