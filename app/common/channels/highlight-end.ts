import dayjs from "dayjs";
import { type ServerDate, toDate, toServerDate } from "@/ui/date/server-date";
import type { Article } from "./article";
import { timesHere } from "./article-times";

const DAYS = 3;
const HOUR = 18;

/** Until when a post stands out, unless somebody says otherwise: three days from its publication. */
export function defaultHighlightEnd(article: Partial<Article>): ServerDate {
  const { publishedScheduledStart: start } = timesHere(article);
  const begin = !article.published && start ? toDate(start) : undefined;
  return toServerDate(dayjs(begin).add(DAYS, "day").startOf("day").hour(HOUR));
}
