/*
 * Runs NewFormOfTemplate, and in the last test FormPages, against stubs in place of the back end.
 * beforeEach provides services that note creations and deletions in deeds, while drafts,
 * isRefusing and confirm decide how a lookup, a creation or a question turns out. open builds the
 * object under test with a host of spies and starts to open it. The tests then write, close, send
 * and come back, and look at the deeds, at filling and at what the host was told.
 */
import dayjs from "dayjs";
import { beforeEach, expect, test, vi } from "vitest";
import { RequestFailure } from "@/base/requests/http-client";
import { UserService } from "@/base/session/user.service";
import type { FormInstance, FormTemplate, NewForm } from "@/common/forms/form";
import type { FormSource } from "@/common/forms/form-source";
import { FormStepsService } from "@/common/forms/form-steps.service";
import { inject, provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { FormPages } from "./form-pages";
import { NewFormOfTemplate } from "./new-form";

const item = { id: "q", type: "TEXT", title: {}, readable: ["INIT"], writable: ["INIT"] };
const template = {
  id: "t",
  version: 2,
  title: { en: "Safety" },
  description: {},
  items: [item, { ...item, id: "new" }],
} as unknown as FormTemplate;

/**
 * The given fields come last and win over the defaults, so a form is a draft in INIT unless told
 * otherwise.
 */
const formOf = (form: object) =>
  ({ config: { multiple: true }, histories: [], flowState: "INIT", ...form }) as never;

let deeds: string[];
let created: NewForm[];
/**
 * beforeEach does not put this back: a test that sets it has to do so itself, or the creations of
 * later tests fail.
 */
let isRefusing = false;
/**
 * Read at the moment of the lookup, so each test can set its own after the services are provided.
 */
let drafts: () => Promise<FormInstance | undefined>;
const confirm = vi.fn(async () => false);
const unexpectedError = vi.fn(async () => undefined);

beforeEach(() => {
  // Forgets the calls but keeps what the mocks do, so confirm goes on answering no.
  vi.clearAllMocks();
  [deeds, created] = [[], []];
  provide(UserService, { signInNumber: 1 });
  provide(VlPopupService, { confirm: confirm as never });
  provide(NotificationFactory, {
    unexpectedError,
    warning: () => undefined,
    showWithSpinner: () => undefined,
    hide: () => undefined,
  });
  provide(FormStepsService, {
    loadMyInitForm: () => drafts(),
    // The id and version of the template move to templateId and templateVersion. The form made
    // here has no id of its own until createForm gives it one.
    makeForm: ({ id, version, ...content }) =>
      formOf({ ...content, templateId: id, templateVersion: version }),
    createForm: async (form) => {
      if (isRefusing) throw new Error("500");
      deeds.push("create");
      created.push(form);
      // The form has been pushed already, so the first id is f1.
      return formOf({ ...form, id: `f${created.length}` });
    },
    deleteDraft: async (id) => void deeds.push(`delete ${id}`),
    updateForm: async (form) => form,
    doNextStepForForm: async () => formOf({ flowState: "L1" }),
  });
});

function open(source: Partial<FormSource> = {}) {
  const host = { source: source as FormSource, onSent: vi.fn(), onGone: vi.fn() };
  const newForm = new NewFormOfTemplate(() => template, host);
  // Opening starts right here and is not awaited, so drafts must be set before open is called.
  return { newForm, host, opening: newForm.open() };
}

// The template has version 2, and drafts have version 1 unless a case says otherwise. 6 days are
// 144 hours and 5.96 days are 143.04, so the first two cases hold the limit to within an hour.
test.each([
  { case: "an old draft gives way without a word", days: 6, done: ["delete old", "create"] },
  { case: "a newer one only to who wants that", days: 5.96, asks: true, done: [] },
  { case: "one of this version stays", days: 9, version: 2, done: [] },
])("of a draft with an earlier version: $case", async ({ days, version = 1, asks, done }) => {
  // Subtracted as hours, which are exact spans of time, so that a fraction of a day counts in
  // full.
  const createdAt = dayjs()
    .subtract(days * 24, "hour")
    .toISOString();
  const histories = [{ to: "INIT", createdAt }];
  const old = formOf({ ...template, id: "old", templateVersion: version, histories });
  drafts = async () => old;
  const { newForm, opening } = open();
  await opening;
  expect(deeds).toEqual(done);
  expect(confirm).toHaveBeenCalledTimes(asks ? 1 : 0);
  // Where confirm was asked it said no, so the old draft stays; f1 is the one created in its
  // place.
  expect(newForm.filling!.form.id).toBe(done.length ? "f1" : "old");
});

test("when nobody can say whether there is a draft, there will be no second one", async () => {
  drafts = () => Promise.reject(new Error("500"));
  const { newForm, opening } = open();
  await opening;
  expect([deeds, newForm.isOpening, newForm.filling]).toEqual([[], false, undefined]);
  expect(unexpectedError).toHaveBeenCalledOnce();
});

test("what somebody has sent to himself is there again, ready to be sent to all", async () => {
  drafts = async () => undefined;
  const { newForm, host, opening } = open();
  await opening;
  const { form } = newForm.filling!;
  form.title.en = "Icy yards";
  form.description.en = "<p>Take care</p>";
  form.reminder = { responseDateTimeLimit: "2026-12-31T12:00:00Z" };
  form.items[0]!.value = "Anna";
  await newForm.filling!.sendPreview();
  expect(host.onSent).toHaveBeenCalledOnce();
  expect(newForm.filling).toBeUndefined();
  // created[0] is the draft that was opened at first, created[1] the one made after the preview
  // was sent.
  expect(created[1]).toMatchObject({
    title: { en: "Icy yards" },
    description: { en: "<p>Take care</p>" },
    reminder: { responseDateTimeLimit: "2026-12-31T12:00:00Z" },
    items: [{ id: "q", value: "Anna" }, { id: "new" }],
  });
});

test("what a preview said is there again, also when its next draft could not be made at once", async () => {
  drafts = async () => undefined;
  const { newForm, opening } = open();
  await opening;
  newForm.filling!.form.title.en = "Icy yards";
  // From here on no draft can be created, so the one after the preview fails. The lookup finds
  // none either: the title can only come from what newForm has kept.
  isRefusing = true;
  await newForm.filling!.sendPreview();
  isRefusing = false;
  await newForm.open();
  expect(newForm.filling!.form.title.en).toBe("Icy yards");
});

test("who comes back to a draft that is not saved yet finds the words", async () => {
  drafts = async () => undefined;
  const save = vi.fn(() => Promise.reject(new Error("No line")));
  // The spread keeps the other stubs of beforeEach and replaces only the saving.
  provide(FormStepsService, {
    ...inject(FormStepsService),
    updateForm: save,
  });
  const { newForm, opening } = open();
  await opening;
  const { filling } = newForm;
  filling!.form.items[0]!.value = "Last words";
  newForm.close();
  // close does not hand back the saving to wait for, so the test waits until it has been tried
  // before it opens again.
  await vi.waitFor(() => expect(save).toHaveBeenCalled());
  await newForm.open();
  // The very same object, not an equal one, and the single creation shows that no second draft was
  // made.
  expect(newForm.filling).toBe(filling);
  expect(deeds).toEqual(["create"]);
  newForm.close();
});

test("visitors find what they have written, until they have sent it", async () => {
  // For somebody signed in, a failed lookup leaves filling undefined, as tested above. Visitors
  // must get their form all the same.
  drafts = () => Promise.reject(new Error("Nobody is signed in"));
  const { newForm, opening } = open({ isForVisitors: true });
  await opening;
  newForm.filling!.form.items[0]!.value = "Anna";
  newForm.close();
  await newForm.open();
  expect(newForm.filling!.form.items[0]!.value).toBe("Anna");
  await newForm.filling!.send();
  await newForm.open();
  expect(newForm.filling!.form.items[0]!.value).toBeUndefined();
  // Three openings come to two creations: coming back to an unsent form makes no new one.
  expect([deeds, newForm.filling!.savingState]).toEqual([["create", "create"], undefined]);
});

test("whose form is gone learns why its page closes, visitors too", async () => {
  const show = vi.fn(() => ({ content: {} }));
  provide(VlPopupService, { show: show as never });
  const update = () => Promise.reject(new RequestFailure(409, {}, {}, { method: "PUT", url: "" }));
  provide(FormStepsService, {
    ...inject(FormStepsService),
    // Hands the form to the source's own update, so that its 409 comes out of the step as it would
    // when sending.
    doNextStepForForm: (form, { source }) => source!.update(form),
  });
  const { newForm, host, opening } = open({ isForVisitors: true, update });
  await opening;
  await newForm.filling!.send();
  await vi.waitFor(() => expect(host.onGone).toHaveBeenCalledOnce());
  expect(show).toHaveBeenCalledOnce();
});

test("pages of forms go on after the last of the answer, also where that holds drafts only", async () => {
  // 25 forms whose ids are their indexes: 0 to 10 and 22 to 24 were sent, 14 in all, and the 11
  // between them are drafts.
  const all = Array.from({ length: 25 }, (_, index) => ({
    id: String(index),
    flowState: index >= 11 && index < 22 ? "INIT" : "L1",
  })) as FormInstance[];
  // Begins after the given id, not with it.
  const pages = new FormPages(10, async (count, after) => {
    const start = after ? Number(after) + 1 : 0;
    return all.slice(start, start + count);
  });
  // Asks for 11 and gets 0 to 10. The eleventh only proves that there are more, so 10 are shown.
  await pages.load(10);
  expect([pages.shown.length, pages.hasMore]).toEqual([10, true]);
  // Gets 11 to 21, all drafts. None is added, but 10 is no longer the last of the answer and now
  // shows, which makes 11. The next page has to go on after 21, a form that is never shown.
  await pages.loadMore(10);
  expect([pages.shown.length, pages.hasMore]).toEqual([11, true]);
  // Loads 22 to 24, fewer than asked for, so hasMore turns false and all 14 are shown.
  expect((await pages.find(({ id }) => id === "24"))?.id).toBe("24");
  expect([pages.shown.length, pages.hasMore]).toEqual([14, false]);
});
