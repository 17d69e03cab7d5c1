import { beforeEach, expect, test, vi } from "vitest";
import { DocumentLookupService } from "@/common/documents/document-lookup.service";
import { EventCacheService } from "@/common/group-events/event-cache.service";
import type { GroupEvent } from "@/common/group-events/group-event";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import type { PopupButton } from "@/ui/popup/open-popup";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { EditEventController } from "./edit-event.controller";

const close = vi.fn();
const alert = vi.fn(async () => true);
let saved: GroupEvent[];
let mayPublish: boolean;

beforeEach(() => {
  saved = [];
  mayPublish = true;
  provide(GroupCacheService, {});
  provide(DocumentLookupService, {});
  provide(EventCacheService, {
    find: () => undefined,
    save: async (event) => {
      saved.push(structuredClone(event));
      return { ...event, id: event.id || "e1" };
    },
    publish: async (event) => {
      if (!mayPublish) throw new Error("No");
      return { ...event, published: true };
    },
  });
  const show = (_title: string, _body: string, buttons: PopupButton[]) => {
    const yes = Promise.resolve().then(() => buttons.find(({ type }) => type)!.onTap!());
    return Object.assign(yes, { content: {}, close() {} });
  };
  provide(VlPopupService, { show: show as never, alert: alert as never });
  provide(NotificationFactory, { showWithSpinner() {}, success() {}, hide() {}, async error() {} });
  provide(ServerErrorService, { told: (_text, answer) => answer });
});

const edit = (isPoll: boolean) => new EditEventController({ groupId: "g1", isPoll }, close);

test("an event that could only be saved is published by the next attempt, and is there once", async () => {
  const editor = edit(false);
  editor.draft.name = "Barbecue";
  mayPublish = false;
  await editor.save(true);
  expect(close).not.toHaveBeenCalled();

  mayPublish = true;
  await editor.save(true);
  expect(saved.map(({ id }) => id)).toEqual(["", "e1"]);
  expect(close).toHaveBeenCalledWith(expect.objectContaining({ id: "e1", published: true }));
});

test("an end that was typed before the start is never saved", async () => {
  const editor = edit(false);
  editor.draft.name = "Barbecue";
  Object.assign(editor.draft.selectedEnd!, { hour: 8, minute: 0 });
  await editor.save(false);
  expect(saved[0]!.selectedDate).toMatchObject({ hour: 18 });
  expect(saved[0]!.selectedEnd).toMatchObject({ hour: 19 });
});

test("a poll needs something to choose from, and a further time of a day is open at once", async () => {
  const day = { year: 2030, month: 4, day: 12 };
  const editor = edit(true);
  editor.draft.name = "Barbecue";
  editor.draft.possibleEventDates = [
    { date: { ...day, hour: 9, minute: 0 }, end: { ...day, hour: 10, minute: 0 } },
  ];
  await editor.save(false);
  expect(saved).toEqual([]);
  expect(alert).toHaveBeenCalledOnce();

  await editor.addTime(editor.draft.possibleEventDates[0]!);
  expect(editor.openDate).toBe(editor.draft.possibleEventDates[1]);
  expect(editor.openDate!.date).toMatchObject({ hour: 11, minute: 0 });
  await editor.save(false);
  expect(saved).toHaveLength(1);
});
