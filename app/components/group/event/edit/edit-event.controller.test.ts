/*
 * Drives the editor of events and polls against a small back end kept in variables. What the
 * editor sends is collected in one list, and what the back end holds is a single event, which
 * tests replace while the editor is open to play the part of somebody else. Questions with buttons
 * are answered without a person: the words found in them are noted, others are typed in, and the
 * button that goes on is tapped. The variables and services are set anew before each test.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { DocumentCacheService } from "@/common/documents/document-cache.service";
import { DocumentLookupService } from "@/common/documents/document-lookup.service";
import { EventCacheService } from "@/common/group-events/event-cache.service";
import type { EventOptions, GroupEvent } from "@/common/group-events/group-event";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import type { PopupButton, PopupContent } from "@/ui/popup/open-popup";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { EditEventController } from "./edit-event.controller";
import { EventOptionsController } from "./event-options.controller";

/**
 * These three are shared by all tests, and the setup below does not clear their recorded calls. A
 * test that needs to count from nothing has to clear them itself, as one below does with close.
 */
const close = vi.fn();
const alert = vi.fn(async () => true);
const deleteUnheld = vi.fn(async () => undefined);
let saved: GroupEvent[];
/** As the back end has it by now. */
let present: GroupEvent | undefined;
/**
 * When false, publishing fails although the event has just been saved.
 */
let mayPublish: boolean;
/**
 * When true, the back end stores the event, but the editor only sees an error.
 */
let isAnswerLost: boolean;
/** The words for the members, as each question shows them. */
let notices: string[];

beforeEach(() => {
  saved = [];
  notices = [];
  present = undefined;
  mayPublish = true;
  isAnswerLost = false;
  provide(GroupCacheService, {});
  provide(DocumentLookupService, { findMetadataForEventDocument: async () => undefined as never });
  provide(DocumentCacheService, { deleteUnheld });
  provide(EventCacheService, {
    find: () => present,
    reload: async () => present,
    save: async (event) => {
      // A copy, so that later changes to the same object can't alter what was recorded.
      saved.push(structuredClone(event));
      // A first save has an empty id and is given "e1". This happens before the error is thrown,
      // so an event whose answer is lost is stored all the same.
      present = { ...event, id: event.id || "e1" };
      if (isAnswerLost) throw new Error("No answer");
      return present;
    },
    publish: async (event) => {
      if (!mayPublish) throw new Error("No");
      return { ...event, published: true };
    },
  });
  const show = (_title: string, _body: string, buttons: PopupButton[]) => {
    const content = {} as PopupContent;
    // Waits for a microtask, because askWithNotice adds the input only after show has returned;
    // read at once, it would still be undefined.
    const yes = Promise.resolve().then(() => {
      // Noted before it is overwritten, which shows whether a second question begins with the
      // words of the first.
      notices.push(content.input!.value);
      content.input!.value = "Bring a coat";
      // In askWithNotice only the button that goes on has a type, so this never finds the one for
      // cancelling.
      return buttons.find(({ type }) => type)!.onTap?.();
    });
    // Callers fill the content and then await the very same object, so it has to be both a promise
    // and a popup.
    return Object.assign(yes, { content, close() {} });
  };
  // Whoever asks for a plain confirmation is refused.
  const confirm = async () => false;
  provide(VlPopupService, {
    show: show as never,
    alert: alert as never,
    confirm: confirm as never,
  });
  provide(NotificationFactory, { showWithSpinner() {}, success() {}, hide() {}, async error() {} });
  // Passes the promise on as it is, so a failed save or publication reaches the editor as an
  // error.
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
  // The second attempt carries the id from the first, so it changes that event instead of adding
  // another.
  expect(saved.map(({ id }) => id)).toEqual(["", "e1"]);
  expect(notices).toEqual(["", "Bring a coat"]);
  expect(close).toHaveBeenCalledWith(expect.objectContaining({ id: "e1", published: true }));
});

test("an end that was typed before the start is never saved", async () => {
  const editor = edit(false);
  editor.draft.name = "Barbecue";
  // An end at 8:00 lies before the start at 18:00; what is saved ends in the hour after the start.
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
  // A single date is no choice, so nothing is sent and the person is told why.
  await editor.save(false);
  expect(saved).toEqual([]);
  expect(alert).toHaveBeenCalledOnce();

  // The first time lasts from 9:00 to 10:00, and the one added for the same day begins at 11:00.
  await editor.addTime(editor.draft.possibleEventDates[0]!);
  expect(editor.openDate).toBe(editor.draft.possibleEventDates[1]);
  expect(editor.openDate!.date).toMatchObject({ hour: 11, minute: 0 });
  await editor.save(false);
  expect(saved).toHaveLength(1);
});

const nine = (day: number) => ({ year: 2030, month: 4, day, hour: 9, minute: 0 });
const ten = (day: number) => ({ ...nine(day), hour: 10 });
/**
 * A published poll with two dates, "o1" on the 1st and "o2" on the 2nd, each from 9:00 to 10:00,
 * and with two files.
 */
const poll = (changes: Partial<GroupEvent>) =>
  ({
    id: "e1",
    groupId: "g1",
    name: "Barbecue",
    state: "VOTE",
    published: true,
    possibleEventDates: [1, 2].map((day) => ({ id: `o${day}`, date: nine(day), end: ten(day) })),
    possibleLocations: [],
    documentGalleryIds: ["plan", "list"],
    ...changes,
  }) as unknown as GroupEvent;

test("only what was changed here is saved, and files that were taken out go with it", async () => {
  present = poll({});
  const editor = new EditEventController({ groupId: "g1", eventId: "e1", isPoll: true }, close);
  const { draft } = editor;
  draft.description = "Bring a chair";
  draft.documentGalleryIds = ["list"];
  await editor.addTime(draft.possibleEventDates[0]!);
  // What somebody else has saved since the editor opened: another name, one more file and a third
  // date.
  const changed = poll({
    name: "Barbecue at the lake",
    documentGalleryIds: ["plan", "list", "map"],
  });
  changed.possibleEventDates.push({ id: "o3", date: nine(3), end: ten(3) });
  present = changed;

  await editor.save(false);
  const [sent] = saved;
  // The name comes from the others, as it was not touched here, and the description from here. Of
  // the files, "plan" was taken out here and "map" was added there, which leaves "list" and "map".
  expect(sent).toMatchObject({
    name: "Barbecue at the lake",
    description: "Bring a chair",
    documentGalleryIds: ["list", "map"],
  });
  const dates = sent!.possibleEventDates.map(({ id, date }) => `${id} ${date.day}. ${date.hour}`);
  // The new time has no id yet and stands next to the other one of its day; the date that others
  // added is kept.
  expect(dates).toEqual(["o1 1. 9", "undefined 1. 11", "o2 2. 9", "o3 3. 9"]);
  // The temporary id serves the editor alone and must not be sent.
  expect(sent!.possibleEventDates[1]).not.toHaveProperty("tempId");
  expect(deleteUnheld).toHaveBeenCalledExactlyOnceWith("g1", ["plan"]);
});

test("a date and a place of which the first save got no answer are there once after the next", async () => {
  present = poll({});
  const editor = new EditEventController({ groupId: "g1", eventId: "e1", isPoll: true }, close);
  await editor.addTime(editor.draft.possibleEventDates[0]!);
  editor.draft.possibleLocations = [{ location: "Pier", tempId: "1" }];
  // The save goes through, but the editor never learns which ids the new date and the new place
  // were given.
  isAnswerLost = true;
  await editor.save(false);
  const withIds = <T extends { id?: string }>(options: T[]) =>
    options.map((option, index) => ({ ...option, id: option.id ?? `new ${index}` }));
  // Gives ids to the new options, as a back end would: the date at index 1 becomes "new 1" and the
  // place at index 0 becomes "new 0".
  present.possibleEventDates = withIds(present.possibleEventDates);
  present.possibleLocations = withIds(present.possibleLocations);

  editor.draft.possibleLocations.push({ location: "Park", tempId: "2" });
  // The answer is lost again, which does not matter here: what was sent is recorded before the
  // error.
  await editor.save(false);
  const idsOf = (options: { id?: string }[]) => options.map(({ id }) => id);
  // The editor has found its own date and place again among the stored ones. Sent without their
  // ids, they would be there twice; only the park is really new.
  expect(idsOf(saved[1]!.possibleEventDates)).toEqual(["o1", "new 1", "o2"]);
  expect(idsOf(saved[1]!.possibleLocations)).toEqual(["new 0", undefined]);
});

// Each row gives the words for the title, the news that arrives later, and what the back end
// answers by then: nothing for a deleted event, or one that has stopped being a poll.
test.each([
  ["was deleted", "update:event-deleted", undefined],
  ["is no poll any more", "update:event-finalized", poll({ state: "FINALIZED" })],
] as const)("what can't be saved as the event %s can be copied", async (_what, news, now) => {
  present = poll({});
  const editor = new EditEventController({ groupId: "g1", eventId: "e1", isPoll: true }, close);
  editor.draft.name = "Barbecue at the lake";
  present = now;
  close.mockClear();
  await editor.save(false);
  expect(alert).toHaveBeenCalled();
  // Nothing was sent, and the draft still holds the words that were typed.
  expect([saved, editor.draft.name]).toEqual([[], "Barbecue at the lake"]);
  expect(close).not.toHaveBeenCalled();

  // Whoever hears of it in time has no editor any more.
  appEvents.emit(news, { eventId: "e1", userDisplayName: "Tom" } as never);
  // The editor closes some time after the news, so the test has to wait for it.
  await vi.waitFor(() => expect(close).toHaveBeenCalled());
  expect(notices.at(-1)).toBe("Barbecue at the lake");
});

test("what others save while settings and description are open stays, or somebody asks", async () => {
  const options = { generateTicket: false, payable: false, participationStateMaybeAllowed: false };
  const stored = { description: "Soup", options: options as EventOptions };
  present = poll({ ...stored, state: "FINALIZED", possibleEventDates: [] });
  const editor = new EditEventController({ groupId: "g1", eventId: "e1", isPoll: false }, close);
  // Saves as somebody else and returns only when the open editor has taken the change over, so
  // that what follows works on the newer event.
  const saveElsewhere = async (changes: Partial<GroupEvent>) => {
    present = { ...present!, ...changes };
    appEvents.emit("update:event-updated", { eventId: "e1", userDisplayName: "Tom" } as never);
    await vi.waitFor(() => expect(editor.draft).toMatchObject(changes));
  };
  provide(VlModalService, {
    showEventOptions: (async (parameters: never) => {
      let changes: unknown;
      // The real controller of the settings runs here; what it closes with is caught in a
      // variable, which stays undefined as long as it refuses to close.
      const dialog = new EventOptionsController(parameters, (result) => (changes = result));
      dialog.options.participationStateMaybeAllowed = true;
      dialog.setPayable(true);
      // With a comma the amount is not accepted and the dialog stays open; with a point it becomes
      // 12.5.
      dialog.amount = "12,50";
      dialog.done();
      expect(changes).toBeUndefined();
      dialog.amount = "12.50";
      // Somebody else turns the tickets on while this dialog is open. Both that and the settings
      // changed here have to be in the draft afterwards.
      await saveElsewhere({ options: { ...options, generateTicket: true } as EventOptions });
      dialog.done();
      return changes;
    }) as never,
    showEventDescription: (async () => {
      // Here both sides change the same text: "Soup" becomes "Cake" there and "Soup and bread"
      // here.
      await saveElsewhere({ description: "Cake" });
      return { was: "Soup", is: "Soup and bread" };
    }) as never,
  });
  await editor.editOptions();
  expect(editor.draft).toMatchObject({
    options: { generateTicket: true, participationStateMaybeAllowed: true },
    price: { amount: 12.5 },
  });
  await editor.editDescription();
  // Of what stood changed when he was told, he is not asked again.
  expect(editor.edited.written.haveCollidedWith(present)).toBe(false);
  // "Pie" is neither the old text nor the change already told of, so it collides anew.
  expect(editor.edited.written.haveCollidedWith({ ...present, description: "Pie" })).toBe(true);
  // The name was not edited here, so a new one from others collides with nothing.
  await saveElsewhere({ name: "Late barbecue" });
  expect(editor.edited.written.haveCollidedWith(present)).toBe(false);
});
