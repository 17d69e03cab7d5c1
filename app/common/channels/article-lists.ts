import { cachedIds, cachedMap } from "@/base/storage/stored-entry";

/** The posts that a channel shows, by their ids. */
export interface ArticleList {
  articleIds: string[];
  moreArticlesAvailable: boolean;
}

/** By the ids of the channels. */
export const channelLists = cachedMap<ArticleList>("channelArticles", (list) =>
  Array.isArray(list?.articleIds),
);

/** What the list of all channels showed the last time, and which posts stood out there. */
export const newestArticles = cachedIds("newestArticles");
export const newestHighlights = cachedIds("newestHighlightArticles");
