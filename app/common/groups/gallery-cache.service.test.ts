/*
 * Tests what the cache keeps of a group's pictures when it loads again, loses some or gets no
 * usable answer. Before each test a new cache loads g1 once as a whole, so a plain refresh after
 * that asks for newer pictures only.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { UserCacheService } from "@/common/users/user-cache.service";
import { provide } from "@/registry";
import { GalleryCacheService } from "./gallery-cache.service";
import { GalleryDataService } from "./gallery-data.service";

const findGroupGalleryMetadata = vi.fn();
/**
 * Times are compared as text, so "2026-13" need not be a real month to come last.
 */
const image = (galleryId: string, uploadAt: string) => ({ galleryId, uploadAt, userId: "u1" });
let gallery: GalleryCacheService;
const shown = () => gallery.getImagesOfGroup("g1").map(({ id }) => id);

beforeEach(async () => {
  findGroupGalleryMetadata.mockReset();
  // The newest comes first here, so the order that is shown has to come from the cache's own
  // sorting.
  findGroupGalleryMetadata.mockResolvedValue([image("new", "2026-12"), image("old", "2026-11")]);
  provide(GalleryDataService, { findGroupGalleryMetadata });
  provide(UserCacheService, { getUser: vi.fn() });
  gallery = new GalleryCacheService();
  await gallery.refreshGallery("g1");
});

test("a group that was dropped counts as never loaded, and comes back whole", async () => {
  expect([shown(), gallery.loadingStateOf("g1")]).toEqual([["old", "new"], "loaded"]);
  appEvents.emit("group:clearcache", { groupId: "g1" });
  expect([shown(), gallery.loadingStateOf("g1")]).toEqual([[], "loading"]);
  await gallery.refreshGallery("g1");
  expect([shown(), gallery.loadingStateOf("g1")]).toEqual([["old", "new"], "loaded"]);
});

test("once all pictures are known, only newer ones are asked for", async () => {
  findGroupGalleryMetadata.mockResolvedValue([image("newest", "2026-13")]);
  await gallery.refreshGallery("g1");
  expect(findGroupGalleryMetadata).toHaveBeenLastCalledWith("g1", "new");
  expect(shown()).toEqual(["old", "new", "newest"]);

  findGroupGalleryMetadata.mockResolvedValue([image("newest", "2026-13")]);
  // Asked for as a whole, the list also says what is gone: "old" and "new" are not in the answer
  // and go.
  await gallery.refreshGallery("g1", true);
  expect(findGroupGalleryMetadata).toHaveBeenLastCalledWith("g1", undefined);
  expect(shown()).toEqual(["newest"]);
});

test("a picture that is deleted while the list is loading stays away", async () => {
  const load = gallery.refreshGallery("g1");
  // The answer still holds "old". The merge has to heed a removal that came after the load had
  // asked.
  gallery.removeImage("old");
  await load;
  expect(shown()).toEqual(["new"]);
});

test.each([[undefined], [null]])(
  "the answer %j counts as a failure and takes nothing away",
  async (answer) => {
    // Such an answer has no list to go through, so applying it throws before anything is merged.
    findGroupGalleryMetadata.mockResolvedValue(answer);
    await expect(gallery.refreshGallery("g1")).rejects.toThrow();
    expect([shown(), gallery.loadingStateOf("g1")]).toEqual([["old", "new"], "refreshing_error"]);
  },
);
