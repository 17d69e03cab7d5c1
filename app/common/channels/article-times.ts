import { isEqual } from "@/base/utils/is-equal";
import { instantOf, wallClockOf } from "@/common/recurrence/zone-clock";
import { type ServerDate, toDate } from "@/ui/date/server-date";
import type { Article } from "./article";

/** When a post goes out, when it is withdrawn and until when it stands out. One zone holds for all three. */
type ArticleTimes = Pick<
  Article,
  "publishedScheduledStart" | "publishedScheduledEnd" | "accentuateScheduledEnd"
>;
type TimesOfZone = Partial<ArticleTimes> & Pick<Article, "publishTimezone">;

let askedZone: string | undefined;

/** People travel, but to ask the platform takes long: it is asked once for all posts that are drawn together. */
export function zoneHere(): string {
  if (!askedZone) {
    askedZone = Intl.DateTimeFormat().resolvedOptions().timeZone;
    queueMicrotask(() => (askedZone = undefined));
  }
  return askedZone;
}

/** As the clocks here show them. */
export function timesHere(article: TimesOfZone): ArticleTimes {
  const here = (time?: ServerDate) => time && rewrite(time, article.publishTimezone, zoneHere());
  return {
    publishedScheduledStart: here(article.publishedScheduledStart),
    publishedScheduledEnd: here(article.publishedScheduledEnd),
    accentuateScheduledEnd: here(article.accentuateScheduledEnd),
  };
}

/** A time of here, on the clocks that a post goes by. */
export const timeThere = (time: ServerDate, { publishTimezone: zone }: TimesOfZone) =>
  rewrite(time, zoneHere(), zone);

/** For a post with times of here: whoever has changed none of them leaves them in their zone. */
export function withZone(article: Article, before: Article): Article {
  const { publishedScheduledStart, publishedScheduledEnd, accentuateScheduledEnd } = before;
  return isEqual(timesHere({ ...article, publishTimezone: undefined }), timesHere(before))
    ? { ...article, publishedScheduledStart, publishedScheduledEnd, accentuateScheduledEnd }
    : { ...article, publishTimezone: zoneHere() };
}

/** Whether its end comes before anybody could read it. */
export function endsUnread(article: TimesOfZone): boolean {
  const { publishedScheduledStart: start, publishedScheduledEnd: end } = timesHere(article);
  const begin = Math.max(Date.now(), start ? toDate(start).getTime() : 0);
  return Boolean(end && toDate(end).getTime() <= begin);
}

function rewrite(time: ServerDate, from?: string, to?: string): ServerDate {
  if (from === to || !isKnown(from) || !isKnown(to)) return time;
  const { year, month, day, hour = 0, minute = 0 } = time;
  const instant = instantOf(Date.UTC(year, month, day, hour, minute), from);
  const there = new Date(wallClockOf(instant, to));
  return {
    year: there.getUTCFullYear(),
    month: there.getUTCMonth(),
    day: there.getUTCDate(),
    hour: there.getUTCHours(),
    minute: there.getUTCMinutes(),
  };
}

/** To ask the platform takes long, and all posts of a channel go by one or two zones. */
const known = new Map<string, boolean>();

/** Older browsers lack the names that zones have got since. */
function isKnown(zone?: string): zone is string {
  if (!zone) return false;
  if (!known.has(zone)) known.set(zone, doesPlatformKnow(zone));
  return known.get(zone)!;
}

function doesPlatformKnow(zone: string): boolean {
  try {
    return Boolean(Intl.DateTimeFormat("en", { timeZone: zone }));
  } catch {
    return false;
  }
}
