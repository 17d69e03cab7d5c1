/*
 * Follows the marks of three files through three visits to the same group, on a clock that the
 * test moves by hand. The reset takes the badges away as soon as it is called, so whatever is
 * still marked afterwards comes from what the function remembers.
 */
import { afterEach, expect, test, vi } from "vitest";
import { effectScope, nextTick, reactive, ref } from "vue";
import { BadgeResetService } from "@/common/badges/badge-reset.service";
import type { DocumentMetadata } from "@/common/documents/document";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { provide } from "@/registry";
import { markNewDocuments } from "./new-documents";

afterEach(() => void vi.useRealTimers());

const entry = (...ids: string[]) => ({ values: ids.map((id) => ({ id })) });

function groupWith(news: string[], reminders: string[] = []): GroupWrapper {
  return reactive({
    badgesFromServer: {
      galleryDocumentNew: entry(...news),
      galleryDocumentUnread: entry(...reminders),
    },
    badges: { galleryDocumentSum: news.length + reminders.length },
  }) as never;
}

test("marks outlive the badges that the page takes away, and go with a later visit", async () => {
  // The time of the last marking begins at 0, so at 100,000 the first visit counts as a later one
  // and sets that time to 100,000.
  vi.useFakeTimers({ now: 100_000 });
  const resetBadgeGalleryDocument = vi.fn(async () => {
    const wrapper = group;
    wrapper.badgesFromServer = undefined;
    Object.assign(wrapper.badges!, { galleryDocumentSum: 0 });
  });
  provide(BadgeResetService, { resetBadgeGalleryDocument });
  const group = groupWith(["a"], ["b"]);
  const shown = ref<GroupWrapper | undefined>(group);
  const scope = effectScope();
  const markOf = scope.run(() => markNewDocuments(() => shown.value))!;
  const marks = () => ["a", "b", "c"].map((galleryId) => markOf({ galleryId } as DocumentMetadata));
  const leaveAndReturn = async (after: number) => {
    shown.value = undefined;
    await nextTick();
    vi.advanceTimersByTime(after);
    shown.value = group;
    await nextTick();
  };

  // The reset changes the watched sum from 2 to 0 and the watcher runs again, but a sum of 0 asks
  // for no second reset.
  await nextTick();
  expect(marks()).toEqual(["common.label.new", "common.label.reminder", undefined]);
  expect(resetBadgeGalleryDocument).toHaveBeenCalledOnce();

  Object.assign(group, groupWith(["c"]));
  // 5,000 ms are within the limit of 10,000, so "c" joins the older marks.
  await leaveAndReturn(5000);
  expect(marks()).toEqual(["common.label.new", "common.label.reminder", "common.label.new"]);
  // Now 11,000 ms have passed since the first visit: the marks are cleared, and no badges are left
  // to set them anew.
  await leaveAndReturn(6000);
  expect(marks()).toEqual([undefined, undefined, undefined]);
  scope.stop();
});
