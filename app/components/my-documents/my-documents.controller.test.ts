/*
 * Checks when the page loads its documents, when it resets the badges, and which rows it marks as
 * new. Badges may be reset only after a successful load on a visited page. The clock is faked and
 * stands still, so a load that succeeded stays recent for the rest of the test.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { BadgeCacheService } from "@/common/badges/badge-cache.service";
import { BadgeResetService } from "@/common/badges/badge-reset.service";
import type { DocumentMetadata } from "@/common/documents/document";
import { DocumentLookupService } from "@/common/documents/document-lookup.service";
import { provide } from "@/registry";
import { MyDocumentsController } from "./my-documents.controller";

/**
 * Both documents get the key e1 unless told otherwise, so they compete for a single new entry.
 */
const slip = (galleryId: string, thirdLevelKey = "e1"): DocumentMetadata => ({
  galleryId,
  filename: `${galleryId}.pdf`,
  mimeType: "application/pdf",
  contentSize: 1,
  uploadAt: "2026-12-01T08:00:00.000Z",
  type: "dispatch_mapping",
  thirdLevelKey,
  firstLevelName: { en: "Payslips" },
  meta: {},
});

const load = vi.fn(async () => [slip("d1"), slip("d2")]);
const reset = vi.fn(async () => undefined);

beforeEach(() => {
  vi.clearAllMocks();
  vi.useFakeTimers();
  let entries: string[] = [];
  // The entry appears only through a refresh. Rows made before the badges were asked for would
  // have no mark.
  const refresh = async () => void (entries = ["e1"]);
  provide(BadgeCacheService, { refresh, getDispatchMappingBadges: () => entries });
  provide(BadgeResetService, { resetAllDispatchBadges: reset });
  provide(DocumentLookupService, { loadAllUserDocuments: load });
});

/**
 * Lets waiting promises finish without moving the clock.
 */
const settle = () => vi.advanceTimersByTimeAsync(0);

test("badges of documents that nobody has seen stay", async () => {
  load.mockRejectedValueOnce(new Error("500"));
  const vm = new MyDocumentsController();
  vm.isVisited = true;
  vm.beforeEnter();
  await settle();
  expect([vm.hasFailed, reset.mock.calls.length]).toEqual([true, 0]);

  // The failure makes the page load again, and this time the badges are reset.
  vm.beforeEnter();
  await settle();
  expect([load.mock.calls.length, reset.mock.calls.length]).toEqual([2, 1]);

  // The last load is recent, so only the badges are reset: still two loads, but a second reset.
  vm.beforeEnter();
  await settle();
  expect([load.mock.calls.length, reset.mock.calls.length]).toEqual([2, 2]);

  // Away from the page, the event brings a third load, but the badges stay because nobody has
  // looked.
  vm.isVisited = false;
  appEvents.emit("badges:new-document-dispatch-entries");
  await settle();
  expect([load.mock.calls.length, reset.mock.calls.length]).toEqual([3, 2]);
});

test("each new entry marks one document, until that is opened", async () => {
  const vm = new MyDocumentsController();
  vm.beforeEnter();
  await settle();
  expect(vm.rows!.map(({ isNew }) => isNew)).toEqual([true, false]);
  // Opening d1 takes both marks from its row. d2 stays unread and does not inherit the entry.
  appEvents.emit("update:document-updated", { ...slip("d1"), currentUserRead: true });
  expect(vm.rows!.map(({ isNew, isUnread }) => [isNew, isUnread])).toEqual([
    [false, false],
    [false, true],
  ]);
});
