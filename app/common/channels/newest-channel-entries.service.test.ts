/*
 * Checks that loading the newest entries moves a channel's badge date forward to a later entry,
 * and leaves it where the entry is older.
 */
import { expect, test } from "vitest";
import { provide, inject } from "@/registry";
import type { Article } from "./article";
import type { LatestChannelEntries } from "./channel";
import { ChannelCacheService } from "./channel-cache.service";
import type { ChannelWrapper } from "./channel-wrapper";
import { ContentDataService } from "./content-data.service";
import { NewestChannelEntriesService } from "./newest-channel-entries.service";

test("the time of a channel is never before that of the entry that stands with it", async () => {
  const [earlier, later] = ["2026-12-01T08:00:00.000Z", "2026-12-02T08:00:00.000Z"];
  // The position in the list becomes the id, so channels "0" and "1" match the keys of `latest`
  // below.
  const wrappers = [earlier, later].map(
    (newestBadgeDate, id) => ({ channel: { id: `${id}` }, newestBadgeDate }) as ChannelWrapper,
  );
  // Without `showAuthorEnabled` the entry carries no user id, so no author is looked up and no
  // user cache has to be provided.
  const article = { publishedAt: later, languages: {} } as Article;
  const latest: LatestChannelEntries = {
    0: { article },
    1: { article: { ...article, publishedAt: earlier } },
  };
  provide(ChannelCacheService, { getChannelWrappers: () => wrappers });
  provide(ContentDataService, { listLatestArticleOrCommentForChannels: async () => latest });
  await inject(NewestChannelEntriesService).loadLatestEntriesForChannels();
  expect(wrappers.map(({ newestBadgeDate }) => newestBadgeDate)).toEqual([later, later]);
});
