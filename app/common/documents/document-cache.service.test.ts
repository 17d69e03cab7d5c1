/*
 * Checks which files the document cache keeps, drops and reports as loaded, with the data service
 * replaced by three mocks. Tests queue answers, trigger a refresh by a call or an app event, and
 * then compare the gallery ids that are left in a group. Two kinds of answer matter: changes since
 * the last update, which add to what is there, and the whole list of a group, which replaces that
 * group's files.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { RequestFailure } from "@/base/requests/http-client";
import { ActiveItems } from "@/base/router/active-items";
import { UserService } from "@/base/session/user.service";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { inject, provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import type { DocumentMetadata } from "./document";
import { DocumentCacheService } from "./document-cache.service";
import { DocumentDataService } from "./document-data.service";

/**
 * Without `changes` this is a file that nobody is asked to read, so it is kept only for another
 * reason.
 */
const file = (galleryId: string, changes: Partial<DocumentMetadata> = {}) =>
  ({ galleryId, groupId: "g1", filename: `${galleryId}.pdf`, type: "", ...changes }) as const;
/**
 * Both flags are needed, and `currentUserRead` must not be set, for a file to count as one to be
 * read.
 */
const toBeRead = { important: true, active: true };

const loadDocumentsSinceLastUpdate = vi.fn();
const findGroupGalleryMetadata = vi.fn();
const deleteDocument = vi.fn();
let cache: DocumentCacheService;

beforeEach(() => {
  // Also drops answers that a test queued and did not use, which would otherwise reach the next
  // test.
  vi.resetAllMocks();
  provide(UserService, { signInNumber: 1, signedIn: () => true, getUserId: () => "me" });
  provide(DocumentDataService, {
    loadDocumentsSinceLastUpdate,
    findGroupGalleryMetadata,
    deleteDocument,
  });
  // Comes after the calls of `provide`, because the cache asks for its services while it is being
  // built.
  cache = inject(DocumentCacheService);
});

/**
 * Queues one answer for one request. Without a second argument the list is undefined, which the
 * cache refuses.
 */
const changes = (lastUpdate: string, documentMetadata?: object[]) =>
  loadDocumentsSinceLastUpdate.mockResolvedValueOnce({ lastUpdate, documentMetadata });
const ids = (groupId = "g1") =>
  cache.getDocumentsOfGroup(groupId).map(({ galleryId }) => galleryId);

test("of groups that nobody has opened, only what is to be read is kept", async () => {
  // With g2 open, "open" is kept for its group, while "plain" and "done" of g1 have no reason to
  // stay.
  inject(ActiveItems).open({ groupId: "g2" });
  changes("1", [
    file("plain"),
    file("asked", toBeRead),
    file("done", { ...toBeRead, currentUserRead: true }),
    file("open", { groupId: "g2" }),
  ]);
  await cache.refreshAllDocuments();
  expect([ids(), ids("g2")]).toEqual([["asked"], ["open"]]);

  // Held across the next refresh, to show that a record is updated in place and not exchanged.
  const shown = cache.getDocument("asked")!;
  // The new "asked" is no longer one to be read; it stays because the cache already has it.
  changes("2", [file("asked", { currentUserRead: true }), file("open", { markedAsTrash: true })]);
  await cache.refreshAllDocuments();
  expect(loadDocumentsSinceLastUpdate).toHaveBeenLastCalledWith("1");
  expect(shown.currentUserRead).toBe(true);
  expect(ids("g2")).toEqual([]);

  // "plain" was dropped above. Named in the refresh, it is kept although its group is not open.
  changes("3", [file("plain")]);
  await cache.refreshAllDocuments(false, "plain");
  expect(ids()).toContain("plain");
});

test("a file that is named while others are asked for is kept with the next answer", async () => {
  let answer!: (changes: object) => void;
  loadDocumentsSinceLastUpdate.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
  const first = cache.refreshAllDocuments();
  // "plain" is named while the first answer is outstanding. That answer must not strike it off the
  // wanted files, or the second would drop it.
  changes("2", [file("plain")]);
  const second = cache.refreshAllDocuments(false, "plain");
  answer({ lastUpdate: "1", documentMetadata: [] });
  await Promise.all([first, second]);
  expect(ids()).toEqual(["plain"]);
});

test("of a group that has not been open for long, what is to be read stays; of one that is gone, nothing", async () => {
  let isThere = true;
  // Reads the variable at each event, so changing `isThere` below is enough to make the group
  // disappear.
  provide(GroupCacheService, { existsCachedGroup: () => isThere });
  inject(ActiveItems).open({ groupId: "g1" });
  changes("1", [file("plain"), file("asked", toBeRead)]);
  await cache.refreshAllDocuments();
  appEvents.emit("group:clearcache", { groupId: "g1" });
  expect(ids()).toEqual(["asked"]);
  isThere = false;
  appEvents.emit("group:clearcache", { groupId: "g1" });
  expect(ids()).toEqual([]);
});

test("an answer without a list loses no changes: they are asked for again", async () => {
  changes("1", []);
  await cache.refreshAllDocuments();
  // The missing list throws before anything is taken over, so "2" is not stored and the next
  // request asks from "1" again.
  changes("2");
  await expect(cache.refreshAllDocuments()).rejects.toThrow("documentMetadata");
  changes("3", []);
  await cache.refreshAllDocuments();
  expect(loadDocumentsSinceLastUpdate).toHaveBeenLastCalledWith("1");
});

test("the open group gets its whole list, newest first, and loses what is gone", async () => {
  inject(ActiveItems).open({ groupId: "g1" });
  changes("1", [file("old", toBeRead), file("other", { ...toBeRead, groupId: "g2" })]);
  await cache.refreshAllDocuments();
  // "old" is not in this list and goes, although it was still to be read; "trashed" is never taken
  // in. "other" belongs to g2, which this answer does not touch.
  findGroupGalleryMetadata.mockResolvedValue([
    file("first", { uploadAt: "2026-12-01T08:00:00.000Z" }),
    file("last", { uploadAt: "2026-12-02T08:00:00.000Z" }),
    file("trashed", { markedAsTrash: true }),
  ]);
  await cache.refreshDocumentsForActiveGroup();
  expect(ids()).toEqual(["last", "first"]);
  expect(ids("g2")).toEqual(["other"]);
});

test("the files of a group arrive although another one was opened meanwhile", async () => {
  // Keeps each request open by its group, so that g2 can be answered before g1.
  const answers = new Map<string, (files: object[]) => void>();
  findGroupGalleryMetadata.mockImplementation(
    (groupId: string) => new Promise((resolve) => answers.set(groupId, resolve)),
  );
  const items = inject(ActiveItems);
  items.open({ groupId: "g1" });
  const first = cache.refreshDocumentsForActiveGroup();
  items.open({ groupId: "g2" });
  const second = cache.refreshDocumentsForActiveGroup();
  // The loading state is that of the group now open, g2. It turns to loaded while g1 is still
  // waiting.
  expect(cache.documentLoadingState).toBe("loading");
  answers.get("g2")!([]);
  await second;
  expect(cache.documentLoadingState).toBe("loaded");
  answers.get("g1")!([file("late")]);
  await first;
  expect(ids()).toEqual(["late"]);
});

test("no file counts as gone before the list of its group is there, whether that is open or not", async () => {
  inject(ActiveItems).open({ groupId: "g1" });
  changes("1", [file("asked", toBeRead)]);
  await cache.refreshAllDocuments();
  // g1 already holds "asked", but a few known files are not the whole list, so it still counts as
  // loading.
  expect(["g1", "g2"].map((id) => cache.stateOfFilesIn(id))).toEqual(["loading", "loading"]);
  // An empty list is an answer too: g1 counts as loaded afterwards.
  findGroupGalleryMetadata.mockResolvedValueOnce([]);
  await cache.refreshDocumentsForActiveGroup();
  findGroupGalleryMetadata.mockResolvedValueOnce([file("found", { groupId: "g2" })]);
  await cache.loadDocumentsOfGroup("g2");
  expect(["g1", "g2"].map((id) => cache.stateOfFilesIn(id))).toEqual(["loaded", "loaded"]);
  expect(ids("g2")).toEqual(["found"]);
});

test("a file of somebody else is there as soon as a badge tells of it", async () => {
  inject(ActiveItems).open({ groupId: "g1" });
  changes("1", [file("new")]);
  // Nothing here calls the refresh; the cache listens for this event. Its work is not awaited,
  // hence the polling below.
  appEvents.emit("badges:documents:new", { groupId: "g1", galleryId: "new" });
  await vi.waitFor(() => expect(ids()).toEqual(["new"]));
});

test.each([
  { isOwner: false, deleted: ["mine", "unknown"], left: ["hers"] },
  { isOwner: true, deleted: ["mine", "hers", "unknown"], left: [] },
])(
  "of files that nothing holds any more, those that the person may delete go: $deleted",
  async ({ isOwner, deleted, left }) => {
    const told = vi.fn();
    provide(NotificationFactory, { hide() {}, error: told, unexpectedError: told });
    provide(GroupCacheService, {
      getGroupWrapper: () => ({ isCurrentUserGroupOwner: isOwner }) as GroupWrapper,
    });
    inject(ActiveItems).open({ groupId: "g1" });
    // Both are kept because g1 is open. "unknown" stays out of the cache, so its uploader cannot
    // be checked and the request is made regardless of ownership.
    changes("1", [file("mine", { userId: "me" }), file("hers", { uploadBy: "her" })]);
    await cache.refreshAllDocuments();
    deleteDocument.mockImplementation(async (_groupId, id) => {
      // A 403 on an unasked deletion is passed over, so the others still go and nobody is told.
      if (id === "unknown")
        throw new RequestFailure(403, undefined, {}, { url: "", method: "PUT" });
    });
    await cache.deleteUnheld("g1", ["mine", "hers", "unknown"]);
    expect(deleteDocument.mock.calls.map(([, id]) => id)).toEqual(deleted);
    // The deletions start in the order of the ids given, so "unknown" comes last in both cases.
    expect(deleteDocument).toHaveBeenLastCalledWith("g1", "unknown", { isUnasked: true });
    expect(ids()).toEqual(left);
    expect(told).not.toHaveBeenCalled();
  },
);
