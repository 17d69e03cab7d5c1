/*
 * Makes up a company's app statistics for each day since the launch and returns the days asked
 * for, with totals over them. Each user first gets a day of invitation and one of registration,
 * and from these the days are built one after another, carrying the stock of groups and chats
 * along. The draws are seeded with user ids and dates, so the same person or date gets the same
 * ones each time.
 */
import dayjs, { type Dayjs } from "dayjs";
import type {
  ReportStatistic,
  ReportStatisticDay,
} from "../../app/components/appadminrealm/statistics/report-statistic";
import { Random } from "../random";
import type { DemoUser } from "../user/users";
import type { World } from "../world";

/** The company has had its app for so long. */
const DAYS_SINCE_LAUNCH = 330;

/** When fewer are at work, as "MM-DD", and what share of them. */
const QUIET_TIMES = [
  { from: "07-13", to: "08-16", share: 0.45 },
  { from: "12-24", to: "12-31", share: 0.4 },
  { from: "01-01", to: "01-03", share: 0.3 },
];

interface Member {
  user: DemoUser;
  /** In days after the launch. */
  invited: number;
  /**
   * Infinity for those who are only invited, so that no day ever reaches it.
   */
  registered: number;
}

/** What people have done with the app of their company, day by day, as it may well have been. */
export function reportOf(
  world: World,
  tenantKey: string,
  start: string,
  end: string,
): ReportStatistic {
  // The launch moves along with the calendar: day 330 is always today.
  const launch = dayjs().startOf("day").subtract(DAYS_SINCE_LAUNCH, "day");
  const members = world.usersOf(tenantKey).map(whenTheyCame);
  const numbers = Array.from({ length: DAYS_SINCE_LAUNCH + 1 }, (_, number) => number);
  const stock = { groups: 0, chats: 0 };
  // All days are built before the filter, because the stock has to grow from the launch on,
  // whatever `start` is. Dates written as "YYYY-MM-DD" sort as text, and both ends are included.
  const days = numbers
    .map((number) => makeDay(launch.add(number, "day"), number, members, stock))
    .filter(({ date }) => date >= start && date <= end);

  const sum = (read: (day: ReportStatisticDay) => number) =>
    days.reduce((total, day) => total + read(day), 0);
  const registered = days.at(-1)?.userSummary?.summary?.confirmedCount ?? 0;
  // The active share grows with the length of the period: of 100 registered, 74 count for one day,
  // 88 for seven and 99 for thirty.
  return {
    days,
    // Hardly anybody stays away for weeks.
    countActiveUsers: Math.round(registered * (1 - 0.3 * 0.88 ** days.length)),
    countTextMessages: sum((day) => day.messageSummary!.textSentCount),
    countVoiceMessages: sum((day) => day.messageSummary!.voiceSentCount),
    countDocMessages: sum((day) => day.messageSummary!.docSentCount),
    countImageMessages: sum((day) => day.messageSummary!.imageSentCount),
  };
}

/** Most have come within weeks of the launch, and since then somebody new now and then. */
function whenTheyCame(user: DemoUser): Member {
  const random = new Random(`${user.id} comes`);
  if (user.state === "INVITED") {
    // Invited within the last 12 days, that is on day 318 to 330.
    return { user, invited: DAYS_SINCE_LAUNCH - random.between(0, 12), registered: Infinity };
  }
  const isNew = random.chance(0.3);
  // About three in ten come on any day from 40 on. Squaring the draw pulls the others towards the
  // launch: 0.5 gives day 7, and none comes after day 29.
  const registered = isNew
    ? random.between(40, DAYS_SINCE_LAUNCH)
    : Math.floor(30 * random.next() ** 2);
  return { user, invited: Math.max(0, registered - random.between(0, 6)), registered };
}

function makeDay(
  day: Dayjs,
  number: number,
  members: Member[],
  stock: { groups: number; chats: number },
): ReportStatisticDay {
  const date = day.format("YYYY-MM-DD");
  // All numbers of the day come from this one sequence, so an added or moved draw changes those
  // after it.
  const random = new Random(date);
  const there = members.filter(({ registered }) => registered <= number).map(({ user }) => user);
  const invited = members.filter((one) => one.invited <= number && one.registered > number);
  // With 100 people on a normal weekday this gives 74 to 90.
  const active = Math.round(there.length * shareAtWork(day) * (0.9 + 0.2 * random.next()));
  /** So many, where one who is active does it so often on average. */
  const some = (perPerson: number) =>
    Math.round(active * perPerson * (0.5 + random.next()) + random.next() * 0.6 - 0.3);
  // Gives 1 or 0. The cap keeps big companies from having one every day: 100 active at 0.018 would
  // be 1.8, and becomes 0.9.
  const chance = (perPerson: number) => Number(random.chance(Math.min(0.9, active * perPerson)));
  const count = (test: (user: DemoUser) => boolean) => there.filter(test).length;
  const share = (part: number) => Math.round(there.length * part);

  const created = { groups: chance(number < 30 ? 0.03 : 0.004), chats: some(0.05) };
  // The stock is shared by all days, so they must be made in order and once each.
  stock.groups += created.groups;
  stock.chats += created.chats;
  // In the first weeks everybody looks at everything.
  const curiosity = 1 + 1.5 * Math.exp(-number / 20);
  const articles = chance(0.02) + chance(0.005);

  // For users and groups, the outer counts tell what happened on this day, and those in `summary`
  // where things stand by then.
  return {
    date,
    userSummary: {
      activeCount: active,
      confirmedCount: members.filter(({ registered }) => registered === number).length,
      invitedCount: members.filter((one) => one.invited === number).length,
      summary: {
        confirmedCount: there.length,
        invitedCount: invited.length,
        languageCount: countLanguages(there),
        dailyReportOnCount: share(0.22),
        notSearchableOnCount: count(({ notSearchable }) => notSearchable),
      },
    },
    notificationTargetSummary: {
      privateGroupEmailOn: share(0.31),
      privateGroupPushOn: share(0.84),
      channelEmailOn: share(0.27),
      channelPushOn: share(0.71),
    },
    messageSummary: {
      textSentCount: some(1.7),
      voiceSentCount: some(0.08),
      docSentCount: some(0.1),
      imageSentCount: some(0.28),
    },
    eventSummary: {
      fixPublishedCount: chance(0.018),
      pollPublishedCount: chance(0.006),
      summary: { fixCount: random.between(6, 11), pollCount: random.between(1, 4) },
    },
    groupSummary: {
      privateCreatedCount: created.groups,
      rapidCreatedCount: created.chats,
      summary: { privateCount: stock.groups, rapidCount: stock.chats },
    },
    channelSummary: {
      articlePublishedCount: articles,
      readCount: some((articles ? 1.6 : 0.7) * curiosity),
      commentCount: some(0.07 * curiosity),
      reactionCount: some(0.25 * curiosity),
    },
  };
}

function shareAtWork(day: Dayjs): number {
  const date = day.format("MM-DD");
  // Compared as text within one year, which is why the turn of the year takes two entries.
  const quiet = QUIET_TIMES.find(({ from, to }) => date >= from && date <= to);
  const isWeekend = [0, 6].includes(day.day());
  // A Saturday in the summer break has 0.18 × 0.45, about 8 in 100, at work.
  return (isWeekend ? 0.18 : 0.82) * (quiet?.share ?? 1);
}

function countLanguages(users: DemoUser[]): Record<string, number> {
  const counts: Record<string, number> = {};
  // Two users with "en" and one with "de" give { en: 2, de: 1 }.
  for (const { language } of users) counts[language] = (counts[language] ?? 0) + 1;
  return counts;
}
