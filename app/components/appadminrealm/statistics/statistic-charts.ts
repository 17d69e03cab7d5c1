/*
 * Describes the charts of the statistics as pairs of a label and a function that reads one figure
 * from a day, and turns such a description into lines to draw. `makeChart` looks up the
 * description by name, applies each function to all days and, where there is an average, adds a
 * smoothed line at the end. The counting functions for messages and events are exported so that
 * sums elsewhere can follow the same rule as the charts.
 */
import { t, type TextKey } from "@/base/language/texts";
import { inject } from "@/registry";
import type { ChartContent, ChartSeries } from "@/ui/charts/chart";
import { VlDateFormatService } from "@/ui/date/vl-date-format.service";
import { movingAverage } from "./moving-average";
import type { ReportStatisticDay } from "./report-statistic";

/** What happened on a day; nothing where the report doesn't say. */
type Count = (day: ReportStatisticDay) => number | undefined;

/**
 * The position in `series` is the order of the lines.
 */
interface Chart {
  series: [label: TextKey, count: Count][];
  /** A last line, smoothed. */
  average?: [label: TextKey, count: Count];
}

/** Files and pictures come with messages that are counted already. */
export const countMessages = ({ messageSummary: messages }: ReportStatisticDay): number =>
  (messages?.textSentCount ?? 0) + (messages?.voiceSentCount ?? 0);

/**
 * With 2 finalized events and 1 poll this gives 3; a day without an event summary gives 0.
 */
export const countEvents = ({ eventSummary: events }: ReportStatisticDay): number =>
  (events?.fixPublishedCount ?? 0) + (events?.pollPublishedCount ?? 0);

/**
 * Used both as a plain line and as the average, so the two share label and figures.
 */
const activeUsers: Chart["average"] = [
  "app-admin-statistics.user.label.active-users-per-day",
  (day) => day.userSummary?.activeCount,
];
/**
 * In the chart of activity, the average follows the posts alone, not the comments or reactions
 * beside them.
 */
const newPosts: Chart["average"] = [
  "app-admin-statistics.communication.label.activity.new-published-posts",
  (day) => day.channelSummary?.articlePublishedCount,
];
const newReads: Chart["average"] = [
  "app-admin-statistics.communication.label.channel-reads.new-reads",
  (day) => day.channelSummary?.readCount,
];

/**
 * `satisfies` checks the entries but keeps their names, from which `StatisticChart` is made. The
 * average of the messages leaves out documents and images although they have lines of their own,
 * so it isn't the mean of all four lines. Users and groups have no average.
 */
const CHARTS = {
  activeUsersChart: { series: [activeUsers], average: activeUsers },
  userChart: {
    series: [
      [
        "app-admin-statistics.user.label.user.newly-registered-users",
        (day) => day.userSummary?.confirmedCount,
      ],
      [
        "app-admin-statistics.user.label.user.newly-invited-users",
        (day) => day.userSummary?.invitedCount,
      ],
    ],
  },
  messageSentChart: {
    series: [
      [
        "app-admin-statistics.collaboration.label.chat-messages.text-messages",
        (day) => day.messageSummary?.textSentCount,
      ],
      [
        "app-admin-statistics.collaboration.label.chat-messages.voice-messages",
        (day) => day.messageSummary?.voiceSentCount,
      ],
      [
        "app-admin-statistics.collaboration.label.chat-messages.document-messages",
        (day) => day.messageSummary?.docSentCount,
      ],
      [
        "app-admin-statistics.collaboration.label.chat-messages.image-messages",
        (day) => day.messageSummary?.imageSentCount,
      ],
    ],
    average: ["app-admin-statistics.collaboration.label.chat-messages.all-messages", countMessages],
  },
  eventsChart: {
    series: [
      [
        "app-admin-statistics.collaboration.label.events.finalized-events",
        (day) => day.eventSummary?.fixPublishedCount,
      ],
      [
        "app-admin-statistics.collaboration.label.events.poll-events",
        (day) => day.eventSummary?.pollPublishedCount,
      ],
    ],
    average: ["app-admin-statistics.collaboration.label.events.all-events", countEvents],
  },
  groupChart: {
    series: [
      [
        "app-admin-statistics.collaboration.label.group.new-private-groups",
        (day) => day.groupSummary?.privateCreatedCount,
      ],
      [
        "app-admin-statistics.collaboration.label.group.new-1:1-chats",
        (day) => day.groupSummary?.rapidCreatedCount,
      ],
    ],
  },
  channelNewArticlesCommentsAndLikesChart: {
    series: [
      newPosts,
      [
        "app-admin-statistics.communication.label.activity.new-post-comments",
        (day) => day.channelSummary?.commentCount,
      ],
      [
        "app-admin-statistics.communication.label.activity.new-post-likes",
        (day) => day.channelSummary?.reactionCount,
      ],
    ],
    average: newPosts,
  },
  channelNewReadsChart: { series: [newReads], average: newReads },
} satisfies Record<string, Chart>;

/**
 * A chart added above becomes a valid name without a change here.
 */
export type StatisticChart = keyof typeof CHARTS;

/** A chart of what happened from day to day, in the language of whoever looks at it. */
export function makeChart(name: StatisticChart, days: ReportStatisticDay[]): ChartContent {
  const formats = inject(VlDateFormatService);
  // Widened to `Chart`, because not every entry has an `average` to read.
  const { series, average }: Chart = CHARTS[name];
  // A missing figure becomes 0: every line needs one value for each label, and a gap would turn
  // the average around it into NaN.
  const valuesOf = (count: Count) => days.map((day) => count(day) ?? 0);
  const lines: ChartSeries[] = series.map(([label, count]) => ({
    label: t(label),
    values: valuesOf(count),
  }));
  // Smoothed from the day's values after gaps are filled, so 3 messages on one day and none on the
  // next give 1.5 for both. It comes last, and its label is made of two texts, as in "Total
  // Messages Moving Average".
  if (average) {
    const [label, count] = average;
    lines.push({
      label: `${t(label)} ${t("common.label.moving_average")}`,
      values: movingAverage(valuesOf(count)),
      isAverage: true,
    });
  }
  return {
    kind: "lines",
    labels: days.map(({ date }) => formats.format(date.slice(0, 10), "DD. MMM")),
    series: lines,
  };
}
