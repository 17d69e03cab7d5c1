/*
 * Feeds unread badges of a group into the news service and checks which words and people it then
 * gives for an event. The order of the reads matters, since each builds on what the earlier ones
 * left.
 */
import { expect, test, vi } from "vitest";
import type { BadgesFromServer, EventBadgeKey } from "@/common/badges/badge";
import { BadgeResetService } from "@/common/badges/badge-reset.service";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { inject, provide } from "@/registry";
import { EventNewsService } from "./event-news.service";
import type { GroupEvent } from "./group-event";

const event = (id: string, changes: Partial<GroupEvent> = {}) =>
  ({ id, state: "FINALIZED", archived: false, ...changes }) as GroupEvent;

/**
 * Builds a group with one unread value for each given key, all caused by "tom".
 */
function groupWith(unread: Partial<Record<EventBadgeKey, string>>): GroupWrapper {
  const entries = Object.entries(unread).map(([key, id]) => [
    key,
    { lastModified: "", values: [{ id, createdAt: "", originatorUserId: "tom" }] },
  ]);
  return { badgesFromServer: Object.fromEntries(entries) as BadgesFromServer } as GroupWrapper;
}

test("what is new stays marked while somebody looks, and until the next visit", () => {
  const resetBadgeEvent = vi.fn(async () => undefined);
  provide(BadgeResetService, { resetBadgeEvent });
  const news = inject(EventNewsService);

  news.read(groupWith({ eventNew: "e1" }), true);
  // Nobody has just come, so these two are added to the first one instead of replacing it.
  news.read(groupWith({ eventCanceled: "e1", eventUpdatedVotePoll: "e2" }), false);
  news.read(groupWith({}), false);
  // The third read found nothing unread and returned early, so only the first two reset the
  // badges.
  expect(resetBadgeEvent).toHaveBeenCalledTimes(2);
  expect(news.textOf(event("e1"))).toBe("common.label.new · events.label.event_reported_canceled");
  expect(news.whoHasAnswered(event("e2", { state: "VOTE" }))).toEqual(["tom"]);
  // The news of e1 are still held here; being archived alone silences them.
  expect(news.textOf(event("e1", { archived: true }))).toBe("");

  // A new visit replaces the list, here with nothing.
  news.read(groupWith({}), true);
  expect(news.textOf(event("e1"))).toBe("");
});

test("an event that was a poll is not new: its poll has closed", () => {
  provide(BadgeResetService, { resetBadgeEvent: async () => undefined });
  const news = inject(EventNewsService);
  news.read(groupWith({ eventFinalized: "e1" }), true);
  expect(news.textOf(event("e1", { fromVote: true }))).toBe(
    "events.label.event_reported_finalized",
  );
  // The same news without fromVote read as a new event.
  expect(news.textOf(event("e1"))).toBe("common.label.new");
});
