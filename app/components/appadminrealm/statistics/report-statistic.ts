/** How a company has used its app in a period. */
export interface ReportStatistic {
  /** Without gaps, the newest one last. Days from before the company had the app are missing. */
  days?: ReportStatisticDay[];
  countActiveUsers?: number;
  countTextMessages?: number;
  countVoiceMessages?: number;
  countDocMessages?: number;
  countImageMessages?: number;
}

/** One day: the counts say what happened on it, each `summary` how things stood at its end. */
export interface ReportStatisticDay {
  date: string;
  userSummary?: {
    activeCount: number;
    confirmedCount: number;
    invitedCount: number;
    summary?: {
      confirmedCount: number;
      invitedCount: number;
      languageCount: Record<string, number>;
      dailyReportOnCount: number;
      notSearchableOnCount: number;
    };
  };
  notificationTargetSummary?: {
    privateGroupEmailOn: number;
    privateGroupPushOn: number;
    channelEmailOn: number;
    channelPushOn: number;
  };
  messageSummary?: {
    textSentCount: number;
    voiceSentCount: number;
    docSentCount: number;
    imageSentCount: number;
  };
  eventSummary?: {
    fixPublishedCount: number;
    pollPublishedCount: number;
    summary?: { fixCount: number; pollCount: number };
  };
  groupSummary?: {
    privateCreatedCount: number;
    rapidCreatedCount: number;
    summary?: { privateCount: number; rapidCount: number };
  };
  channelSummary?: {
    articlePublishedCount: number;
    readCount: number;
    commentCount: number;
    reactionCount: number;
  };
}
