/*
 * Mounts the marks of a group in a list and reads from their labels which ones are shown, and in
 * which order. The rows cover the ranking: news hide a failed message, and a failure hides what
 * waits for the person.
 */
import { Quasar } from "quasar";
import { expect, test } from "vitest";
import { createApp } from "vue";
import { DocumentCacheService } from "@/common/documents/document-cache.service";
import { EventCacheService } from "@/common/group-events/event-cache.service";
import type { GroupWrapper } from "@/common/groups/group-wrapper";
import { provide } from "@/registry";
import GroupMarks from "./group-marks.vue";

const NEWS = "aria-label.badge.unread_activities";
const FAILURE = "aria-label.label.message-not-sent";
const DOCUMENT = "aria-label.label.unread-document";
const EVENT = "aria-label.label.user-has-to-vote";

// Documents and events don't hide each other, so the third row has both. In the last row only
// another group waits, which must leave g1 without marks.
test.each([
  { sum: 2, waiting: ["g1"], isMessageSendError: true, marks: [NEWS] },
  { sum: 0, waiting: ["g1"], isMessageSendError: true, marks: [FAILURE] },
  { sum: 0, waiting: ["g1"], isMessageSendError: false, marks: [DOCUMENT, EVENT] },
  { sum: 0, waiting: ["g2"], isMessageSendError: false, marks: [] },
])("a group with $sum news, and $waiting waiting, has the marks $marks", (given) => {
  const { sum, waiting, isMessageSendError, marks } = given;
  // The same ids feed both caches, so a waiting group has a document and an event at once.
  provide(DocumentCacheService, { groupsWithDocumentsToRead: new Set(waiting) });
  provide(EventCacheService, { groupsWaitingForPerson: new Set(waiting) });
  const wrapper = { group: { id: "g1" }, badges: { sum }, isMessageSendError } as GroupWrapper;
  const place = document.createElement("div");
  createApp(GroupMarks, { wrapper }).use(Quasar).mount(place);
  const labels = [...place.querySelectorAll("[aria-label]")];
  expect(labels.map((label) => label.getAttribute("aria-label"))).toEqual(marks);
});
