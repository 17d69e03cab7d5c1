/*
 * Describes as plain data which figures and charts the dashboard and the three statistics pages
 * show. Each figure pairs the key of its title with a function that reads one number from a
 * finished summary, so nothing is calculated here and one summary serves every page. Figures that
 * appear both on the dashboard and on a page are constants used in both places. Those constants
 * have to stand above the objects that use them, because the objects are built as soon as the
 * module loads.
 */
import type { TextKey } from "@/base/language/texts";
import type { StatisticChart } from "./statistic-charts";
import type { AdminStatisticSummary } from "./statistic-summary";

/**
 * The title is a key and not a text, so it can be looked up in the language of whoever reads it.
 */
export interface Figure {
  title: TextKey;
  /**
   * This gets the whole summary rather than one part of it, since figures in the same list may
   * come from different parts.
   */
  read: (summary: AdminStatisticSummary) => number;
  /**
   * Leaving it out is the only way to say no, as false is not allowed by the type.
   */
  isPercent?: true;
}

/**
 * The record of pages below is keyed by this type, so a name added here does not compile until its
 * page exists.
 */
export type StatisticsPageName = "user" | "communication" | "collaboration";

/**
 * All lists but the settings are required. A page with nothing to show in one of them gives an
 * empty list, as the communication page does for its totals.
 */
interface StatisticsPage {
  title: TextKey;
  /** How things stand at the end of the period. */
  total: Figure[];
  /** What happened in it. */
  inPeriod: Figure[];
  /**
   * The name picks the chart and must be one that the charts module knows. The title is chosen
   * separately and may repeat that of a figure.
   */
  charts: { title: TextKey; name: StatisticChart }[];
  /** What people have chosen for themselves. */
  settings?: Figure[];
}

/**
 * The dashboard and the user page both show these three. The dashboard copies each one to add a
 * page to it, so the objects here stay as they are.
 */
const totalUsers: Figure[] = [
  {
    title: "app-admin-statistics.user.label.all-users",
    // Confirmed and invited users together, which is also the base of the percentages.
    read: (summary) => summary.userStatisticForNewestDay.allUsersCount,
  },
  {
    title: "app-admin-statistics.user.label.registered-users",
    read: (summary) => summary.userStatisticForNewestDay.confirmedUsersCount,
  },
  {
    title: "app-admin-statistics.user.label.degree-of-activiation",
    // A whole number such as 75, already multiplied by 100. It is 0 when there are no users.
    read: (summary) => summary.userStatisticForNewestDay.degreeOfActivation,
    isPercent: true,
  },
];
/**
 * The dashboard repeats this figure, so a change of its title or source shows in both places.
 */
const newPosts: Figure = {
  title: "app-admin-statistics.communication.label.activity.new-published-posts",
  read: (summary) => summary.communicationStatisticForPeriod.articlesPublishedInPeriod,
};
/**
 * Shared with the dashboard in the same way as the new posts.
 */
const newMessages: Figure = {
  title: "app-admin-statistics.collaboration.label.new-messages",
  read: (summary) => summary.collaborationStatisticForPeriod.messagesSentInPeriod,
};

/** What the dashboard shows, each with the page that says more. */
export const dashboardFigures: { total: DashboardFigure[]; inPeriod: DashboardFigure[] } = {
  total: totalUsers.map((figure) => ({ ...figure, page: "user" })),
  inPeriod: [
    {
      title: "app-admin-statistics.user.label.monthly-active-users",
      // This number is passed on from the report as it is, not added up from the days. The user
      // page shows the same number under another title.
      read: (summary) => summary.countActiveUsers,
      page: "user",
    },
    { ...newPosts, page: "communication" },
    { ...newMessages, page: "collaboration" },
    {
      title: "app-admin-statistics.collaboration.label.new-finalized-and-poll-events",
      // One number for both kinds of events. The collaboration page lists the finalized ones and
      // the polls separately.
      read: (summary) => summary.collaborationStatisticForPeriod.allEventsPublishedInPeriod,
      page: "collaboration",
    },
  ],
};

/**
 * The page name is checked against the known pages, so a figure cannot point to one that does not
 * exist.
 */
interface DashboardFigure extends Figure {
  page: StatisticsPageName;
}

export const statisticsPages: Record<StatisticsPageName, StatisticsPage> = {
  user: {
    title: "app-admin-statistics.user.navbar.label.statistics-user",
    total: totalUsers,
    inPeriod: [
      {
        title: "app-admin-statistics.user.label.active-users",
        // The number for the whole period, as on the dashboard, whereas the chart of the same
        // title is named separately below.
        read: (summary) => summary.countActiveUsers,
      },
      {
        title: "app-admin-statistics.user.label.user.newly-registered-users",
        // Adds up those who were confirmed on each day of the period, unlike the registered users
        // above, who are the standing total of the newest day.
        read: (summary) => summary.userStatisticForPeriod.newlyConfirmedUsersInPeriod,
      },
      {
        title: "app-admin-statistics.user.label.user.newly-invited-users",
        read: (summary) => summary.userStatisticForPeriod.newlyInvitedUsersInPeriod,
      },
    ],
    charts: [
      { title: "app-admin-statistics.user.label.active-users", name: "activeUsersChart" },
      { title: "app-admin-statistics.user.label.user", name: "userChart" },
    ],
    settings: [
      {
        title: "app-admin-statistics.user.label.degree-of-private-group-email-on",
        // This and the settings after it are whole percentages of all users, invited ones
        // included, on the newest day of the report.
        read: (summary) => summary.userStatisticForNewestDay.degreeOfPrivateGroupEmailOn,
      },
      {
        title: "app-admin-statistics.user.label.degree-of-private-group-push-on",
        read: (summary) => summary.userStatisticForNewestDay.degreeOfPrivateGroupPushOn,
      },
      {
        title: "app-admin-statistics.user.label.degree-of-private-channel-email-on",
        read: (summary) => summary.userStatisticForNewestDay.degreeOfChannelEmailOn,
      },
      {
        title: "app-admin-statistics.user.label.degree-of-private-channel-push-on",
        read: (summary) => summary.userStatisticForNewestDay.degreeOfChannelPushOn,
      },
      {
        title: "app-admin-statistics.user.label.degree-of-daily-report-on",
        read: (summary) => summary.userStatisticForNewestDay.degreeOfDailyReportOn,
      },
      {
        title: "app-admin-statistics.user.label.degree-of-listed-in-userdirectory",
        // Worked out in reverse, as all users less those who cannot be searched for: 40 users with
        // 4 of them hidden give 90.
        read: (summary) => summary.userStatisticForNewestDay.degreeOfListedInUserdirectory,
      },
    ],
  },
  communication: {
    title: "app-admin-statistics.communication.navbar.label.statistics-communication",
    total: [],
    inPeriod: [
      newPosts,
      {
        title: "app-admin-statistics.communication.label.activity.new-post-comments",
        read: (summary) => summary.communicationStatisticForPeriod.articleCommentsInPeriod,
      },
      {
        title: "app-admin-statistics.communication.label.activity.new-post-likes",
        // Every reaction that the report counts for a day is part of this number.
        read: (summary) => summary.communicationStatisticForPeriod.articleLikesInPeriod,
      },
      {
        title: "app-admin-statistics.communication.label.channel-reads.new-reads",
        // A sum of daily reads, so it says how often posts were read and not how many people read
        // them.
        read: (summary) => summary.communicationStatisticForPeriod.articleReadsInPeriod,
      },
    ],
    charts: [
      {
        title: "app-admin-statistics.communication.label.activity",
        name: "channelNewArticlesCommentsAndLikesChart",
      },
      {
        title: "app-admin-statistics.communication.label.channel-reads",
        name: "channelNewReadsChart",
      },
    ],
  },
  collaboration: {
    title: "app-admin-statistics.collaboration.navbar.label.statistics-collaboration",
    total: [
      {
        title: "app-admin-statistics.collaboration.label.groups",
        // The standing count of the newest day. Groups created within the period are a figure of
        // their own below.
        read: (summary) => summary.collaborationStatisticForNewestDay.privateGroupCount,
      },
      {
        title: "app-admin-statistics.collaboration.label.one-to-one-chats",
        read: (summary) => summary.collaborationStatisticForNewestDay.oneToOneChatCount,
      },
      {
        title: "app-admin-statistics.collaboration.label.upcoming-finalized-events",
        read: (summary) => summary.collaborationStatisticForNewestDay.upcomingEventFinalizedCount,
      },
      {
        title: "app-admin-statistics.collaboration.label.upcoming-poll-events",
        read: (summary) => summary.collaborationStatisticForNewestDay.upcomingEventPollCount,
      },
    ],
    inPeriod: [
      {
        title: "app-admin-statistics.collaboration.label.group.new-private-groups",
        // Counts what was created, so it can differ from the growth of the total above when groups
        // are also removed.
        read: (summary) => summary.collaborationStatisticForPeriod.newGroupsInPeriod,
      },
      {
        title: "app-admin-statistics.collaboration.label.group.new-1:1-chats",
        read: (summary) => summary.collaborationStatisticForPeriod.newOneToOneChatsInPeriod,
      },
      newMessages,
      {
        title: "app-admin-statistics.collaboration.label.new-finalized-events",
        // Events published within the period, whereas the totals above count the upcoming ones on
        // its newest day.
        read: (summary) => summary.collaborationStatisticForPeriod.finalizedEventsPublishedInPeriod,
      },
      {
        title: "app-admin-statistics.collaboration.label.new-poll-events",
        read: (summary) => summary.collaborationStatisticForPeriod.pollEventsPublishedInPeriod,
      },
    ],
    charts: [
      {
        title: "app-admin-statistics.collaboration.label.chat-messages",
        name: "messageSentChart",
      },
      { title: "app-admin-statistics.collaboration.label.events", name: "eventsChart" },
      { title: "app-admin-statistics.collaboration.label.group", name: "groupChart" },
    ],
  },
};
