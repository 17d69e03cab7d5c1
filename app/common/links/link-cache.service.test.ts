/*
 * Checks LinkCacheService against a LinkDataService made of a plain array and mocked calls. Each
 * test calls provide before it constructs the cache, because the cache injects its data service
 * while its fields are set up.
 */
import { expect, test, vi } from "vitest";
import { provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { LinkCacheService } from "./link-cache.service";
import { LinkDataService } from "./link-data.service";
import type { LinkRecord } from "./link-record";

const link = (id: string, position: number, more: Partial<LinkRecord> = {}) =>
  ({ id, position, names: { en: id }, urls: {}, ...more }) as LinkRecord;

test("a new link comes last, and those behind a deleted one move up", async () => {
  // Back ends list them in any order.
  let stored = [link("c", 3), link("a", 1), link("b", 2)];
  const createLink = vi.fn().mockResolvedValue({});
  const reorderLinks = vi.fn().mockResolvedValue({});
  provide(LinkDataService, {
    loadPublicLinks: async () => stored,
    loadLinksForAdminRealm: async () => stored,
    // The assignment shortens the array that both loads read, so the renumbering after a deletion
    // sees only what is left.
    deleteLink: async (id: string) => (stored = stored.filter((one) => one.id !== id)),
    createLink,
    reorderLinks,
  });
  const cache = new LinkCacheService();

  await cache.createLink(link("d", 0));
  // Three links are stored, so the new one gets 3 + 1 = 4 in place of the 0 it came with.
  expect(createLink).toHaveBeenCalledWith(expect.objectContaining({ position: 4 }));

  await cache.deleteLink("a");
  // The back end still lists c with 3 before b with 2. Sorted and counted afresh, b gets 1 and c
  // gets 2.
  expect(reorderLinks).toHaveBeenCalledWith([
    { linkId: "b", position: 1 },
    { linkId: "c", position: 2 },
  ]);
});

test("what is everybody's favourite stays one, and a refused mark goes again", async () => {
  const markLinkAsFavorite = vi.fn().mockRejectedValue(new Error("No network"));
  provide(LinkDataService, { markLinkAsFavorite });
  const info = vi.fn();
  provide(NotificationFactory, { info });
  const cache = new LinkCacheService();

  await cache.markLinkAsFavorite(link("a", 1, { favoriteCompany: true }));
  expect(markLinkAsFavorite).not.toHaveBeenCalled();
  expect(info).toHaveBeenCalled();

  const own = link("b", 2);
  const answer = cache.markLinkAsFavorite(own);
  // The mark is set before the back end has answered, so this has to be checked ahead of the
  // await.
  expect(own.favorite).toBe(true);
  await answer;
  expect(own.favorite).toBe(false);
});
