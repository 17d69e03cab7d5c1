/*
 * Drives `FormFilling` through its public methods against a faked back end, fake time and mocked
 * messages. Saves and steps that go through `source` are noted in `asked` and stay open until the
 * test settles them through `ends`, so a test decides what arrives before what. `fillTogether`
 * answers at once instead and keeps a state of the form that others can rewrite. What the person
 * hears is read from the mocks, which `beforeEach` clears and provides before a form is made, as
 * `FormFilling` injects services while it is constructed.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { RequestFailure } from "@/base/requests/http-client";
import { UserService } from "@/base/session/user.service";
import type { FormFieldConfig, FormInstance } from "@/common/forms/form";
import type { FormSource } from "@/common/forms/form-source";
import { FormTemplatesService } from "@/common/forms/form-templates.service";
import { NoticesService } from "@/common/notifications/notices.service";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject, provide } from "@/registry";
import { hasKeptChanges } from "@/ui/forms/kept-changes";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import type { PopupContent } from "@/ui/popup/open-popup";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { FormFilling } from "./form-filling";
import { LeftForms } from "./left-forms";

/**
 * Required, so `send` stops at `isWrong` until something is written. Tests that send without an
 * answer take this off or have no items.
 */
const question: FormFieldConfig = {
  id: "q",
  index: 0,
  type: "TEXT",
  required: true,
  title: {},
  helpText: {},
  readable: ["INIT", "L1"],
  writable: ["INIT", "L1"],
};
/**
 * With a single recipient at L1. The test in which somebody has to choose puts two there.
 */
const draft = {
  id: "f",
  templateId: "t",
  type: "form",
  flowType: "LEVEL_ONE",
  flowState: "INIT",
  title: { en: "Sick note" },
  description: {},
  config: {},
  anonymous: {},
  recipients: { L1: [{ id: "list" }] },
  items: [question],
} as unknown as FormInstance;

/** What was asked of the back end, and how each question ends. */
let asked: string[];
/**
 * Filled together with `asked` by `answerLater`: `ends[1]` settles the call named in `asked[1]`.
 * The steps of `fillTogether` are noted in `asked` alone and need no settling.
 */
let ends: { resolve(): void; reject(status: number): void }[];
const host = { onSent: vi.fn(), onGone: vi.fn() };
const warn = vi.fn();
const endWarning = vi.fn();
const success = vi.fn();
const info = vi.fn();
const error = vi.fn(async () => undefined);
const hide = vi.fn();

/**
 * `show` hands out this one object, so a test can read from its content the words that are offered
 * for copying.
 */
const popup = { content: {} as PopupContent };
/** The answer to each question: yes, his words count. */
let isMine: boolean;
const show = vi.fn((_title: string, _body: string) => popup);

/**
 * The tests tell failures apart by status: 0 for no connection, 400 and 409 for a refusal, 404 for
 * a form that is gone.
 */
const refused = (status: number) => new RequestFailure(status, {}, {}, { method: "PUT", url: "" });
/**
 * Also lets promises go on between the timers, so `pass(0)` is enough to see what follows from a
 * call just settled.
 */
const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);

/**
 * Notes the name when the call begins, not when it ends. The promise runs its function at once, so
 * the entry in `ends` is there as soon as the call has been made.
 */
function answerLater<T>(name: string, answer: T): Promise<T> {
  asked.push(name);
  return new Promise((resolve, reject) =>
    ends.push({
      resolve: () => resolve(answer),
      reject: (status) => reject(refused(status)),
    }),
  );
}

const source: FormSource = {
  isForVisitors: false,
  create: async () => draft,
  // The text is read at the time of the call: "save A" stays in `asked` even when "Alarm" is
  // written into the form later.
  update: (form) => answerLater(`save ${form.items[0]!.value}`, form),
  process: ({ actionType }) => answerLater(actionType, { ...draft, flowState: "L1" }),
};

function fill(form: Partial<FormInstance> = {}, calls: Partial<FormSource> = {}): FormFilling {
  return new FormFilling({ ...draft, ...form }, { ...host, source: { ...source, ...calls } });
}

/**
 * Those 20 ms let the watchers notice the change and a save begin, if none is on its way. Tests
 * therefore reach for `ends[0]` right after it.
 */
async function write(filling: FormFilling, text: string): Promise<void> {
  filling.form.items[0]!.value = text;
  await pass(0.02);
}

beforeEach(() => {
  vi.useFakeTimers();
  // Forgets the calls but keeps what the mocks do, so `show` still returns `popup`.
  vi.clearAllMocks();
  [asked, ends] = [[], []];
  // A new object for each test, as one of them raises `signInNumber`.
  provide(UserService, { signInNumber: 1, getUserId: () => "me" });
  provide(FormTemplatesService, {
    refreshFormTemplates: async () => undefined,
  });
  isMine = true;
  // Reads `isMine` when the question is asked, so a test may still change the answer after this.
  const confirm = async () => isMine;
  provide(VlPopupService, { show, confirm, confirmDelete: confirm } as object);
  provide(NoticesService, { warn, endWarning });
  provide(NotificationFactory, {
    showWithSpinner: () => undefined,
    successWithLongShowTime: success,
    info,
    unexpectedError: error,
    hide,
    error,
    interruptedBy: (question) => question(),
  });
});

test("what is written while a save is on its way is sent with the form, and nothing after it", async () => {
  const filling = fill();
  await write(filling, "A");
  await write(filling, "Alarm");
  void filling.send();
  // Does nothing: the first press has set `isRunning` before it waits for anything, so `isBlocked`
  // already holds.
  void filling.send();
  await pass(1);
  expect(asked).toEqual(["save A"]);
  ends[0]!.resolve();
  await pass(1);
  ends[1]!.resolve();
  await pass(1);
  expect(asked).toEqual(["save A", "save Alarm", "FORWARD"]);
  ends[2]!.resolve();
  await pass(0);
  expect(host.onSent).toHaveBeenCalledOnce();
  filling.end();
  await pass(60);
  expect(asked).toHaveLength(3);
});

test("without a line nothing is lost: it is saved when that is back, and can be sent then", async () => {
  const filling = fill();
  await write(filling, "A");
  ends[0]!.reject(0);
  await pass(5);
  expect(asked).toEqual(["save A", "save A"]);
  void filling.send();
  ends[1]!.reject(0);
  await pass(0);
  // The form itself does not get through either.
  ends[2]!.reject(0);
  await pass(5);
  // `finally` in `FormHandover` has reset `isRunning`, so he can press again. Meanwhile the next
  // attempt to save has begun, which is `ends[3]`.
  expect([host.onSent.mock.calls.length, filling.isSending]).toEqual([0, false]);
  ends[3]!.resolve();
  await pass(0);
  expect(filling.savingState).toBe("saved");
});

test("what was said of a failed save is over when the form has been sent", async () => {
  const filling = fill();
  await write(filling, "A");
  ends[0]!.reject(0);
  await pass(0);
  expect(warn).toHaveBeenCalledOnce();
  void filling.send();
  await pass(0);
  ends[1]!.resolve();
  await pass(0);
  ends[2]!.resolve();
  await pass(0);
  // The step saves the form itself before it forwards it, without `asWritten().save`. The one
  // `endWarning` therefore comes from the callback in `hand`.
  expect([host.onSent.mock.calls.length, endWarning.mock.calls.length]).toEqual([1, 1]);
  // With `isDone` set, the watcher in `keep` now drops what was kept under "form/f", a name that
  // the other tests use, too.
  filling.end();
  await pass(0);
});

/**
 * The user here is "me", so the last entry in the history is somebody else's. That sets this case
 * apart from a form sent from elsewhere.
 */
const byColleague = { flowState: "CONFIRM", histories: [{ userId: "colleague" }] };

test.each([
  { is: "was sent from elsewhere", present: { flowState: "CONFIRM" }, says: "already_sent" },
  { is: "a colleague has completed", present: byColleague, says: "already_processed" },
  { is: "takes no more answers", present: { assignedToMe: true }, says: "already_closed" },
  { is: "is there no more", present: undefined, says: "not_exist_anymore" },
])("of a form that $is, the person hears so once, and can copy his words", async (form) => {
  const waiting = { flowState: "L1", assignedToMe: true } as const;
  const load = async () => {
    if (!form.present) throw refused(404);
    return { ...draft, ...waiting, ...form.present } as FormInstance;
  };
  const filling = fill(waiting, { load });
  await write(filling, "A");
  void filling.send();
  ends[0]!.reject(409);
  // Set in the same tick as the refusal, before anything can react to it. The words to copy must
  // be these, not the "A" that was refused.
  await write(filling, "B");
  await pass(60);
  filling.end();
  await pass(60);
  // The refused save and the waiting `send` can both lead to `giveUp`. `hasGivenUp` lets the first
  // one through.
  expect([asked.length, host.onGone.mock.calls.length]).toEqual([1, 1]);
  expect(show).toHaveBeenCalledOnce();
  expect(show.mock.calls[0]![0]).toContain(form.says);
  // Nobody knows whether one that is gone has been sent.
  const why = form.present ? "words_not_saved" : "not_exist_anymore";
  expect(show.mock.calls[0]![1]).toContain(why);
  expect(popup.content.input?.value).toContain("B");
  expect([warn, success, error].flatMap(({ mock }) => mock.calls)).toEqual([]);
});

test("who has left, and whose last words can't be saved, can copy them, and hears of them no more", async () => {
  const filling = fill();
  await write(filling, "A");
  filling.end();
  ends[0]!.reject(400);
  await pass(60);
  // `giveUp` finds that he has left: no `onGone`, but the popup still comes because there are
  // words to copy.
  expect([asked.length, show.mock.calls.length, host.onGone.mock.calls.length]).toEqual([1, 1, 0]);
  expect(popup.content.input?.value).toContain("A");
  expect([filling.isUnfinished, hasKeptChanges()]).toEqual([false, false]);
});

test("who rejects what a colleague has completed hears that, and has nothing to copy", async () => {
  const waiting = { ...draft, flowState: "L1", assignedToMe: true } as const;
  const load = vi.fn(async () => ({ ...draft, ...byColleague }) as FormInstance);
  // The look before the step still finds the form in hand, so "ABORT" goes out. After the 409,
  // `giveUp` loads again and gets the colleague's state.
  load.mockResolvedValueOnce(waiting);
  const filling = fill(waiting, { load });
  void filling.reject();
  await pass(0);
  ends[0]!.reject(409);
  await pass(0);
  expect([asked, host.onGone.mock.calls.length]).toEqual([["ABORT"], 1]);
  expect([info, success].map(({ mock }) => mock.calls.length)).toEqual([1, 0]);
  // What the page says then stays.
  const [said, hidden] = [info, hide].map(({ mock }) => mock.invocationCallOrder.at(-1)!);
  expect(said).toBeGreaterThan(hidden!);
});

test("who sends what a colleague has completed before hears that, and lists ask anew", async () => {
  const waiting = { ...draft, flowState: "L1", assignedToMe: true } as const;
  const listAnew = vi.fn();
  const stop = appEvents.on("form:processed", listAnew);
  const load = async () => ({ ...waiting, ...byColleague }) as FormInstance;
  // Without items nothing is missing, and `send` gets as far as loading. `isSeen` then gives up
  // before the step, and as there was no refusal, `giveUp` itself emits "form:processed".
  void fill({ ...waiting, items: [] }, { load }).send();
  await pass(0);
  stop();
  expect(asked).toEqual([]);
  expect([host.onGone, info, listAnew].map(({ mock }) => mock.calls.length)).toEqual([1, 1, 1]);
});

/** Others write at the same time. What the person sends is there at once. */
function fillTogether(answers: Record<string, string>) {
  // "q" comes first because `answer` reads the first item. "hidden" is readable in no state, so
  // changes to it must not hold anybody up.
  const items = ["q", "seen", "hidden"].map((id) => ({
    ...question,
    id,
    required: false,
    readable: id === "hidden" ? [] : question.readable,
    value: "",
  }));
  let present = { ...draft, items } as FormInstance;
  // Builds new items instead of changing the old ones: the form that `filling` started from stays
  // as it was.
  const write = (texts: Record<string, string>) => {
    const values = (item: FormFieldConfig) => ({ ...item, value: texts[item.id!] ?? item.value });
    present = { ...present, items: present.items.map(values) };
  };
  const filling = fill(present, {
    load: async () => structuredClone(present),
    update: async (form) => (present = structuredClone(form)),
    process: async ({ actionType }) => {
      asked.push(actionType);
      return { ...present, flowState: "L1" };
    },
  });
  // Only after `fill`, so that the form here begins empty and these answers are news to it.
  write(answers);
  return { filling, write, answer: () => present.items[0]!.value };
}

test("who sends a form sees first what others have changed in it, and presses once more", async () => {
  const { filling, write } = fillTogether({ hidden: "Ada", seen: "Ada" });
  await filling.send();
  expect([asked, filling.changed]).toEqual([[], ["seen"]]);
  // A change of what does not show here: `hasNews` filters it out, `changed` becomes empty and the
  // form goes on.
  write({ hidden: "Ada again" });
  await filling.send();
  expect([asked, filling.changed]).toEqual([["FORWARD"], []]);
  expect(host.onSent).toHaveBeenCalledOnce();
});

test("who has seen what a colleague has changed hears then that he has sent it on, too", async () => {
  const waiting = { ...draft, flowState: "L1", assignedToMe: true } as const;
  // The first load brings "Ada", later ones fail. `giveUp` fails to load as well, takes that as
  // `undefined` and still calls `onGone`.
  const load = vi.fn<() => Promise<FormInstance>>().mockRejectedValue(refused(400));
  load.mockResolvedValueOnce({ ...waiting, items: [{ ...question, value: "Ada" }] });
  const update = () => Promise.reject(refused(409));
  const filling = fill({ ...waiting, items: [{ ...question, value: "Tom" }] }, { load, update });
  await filling.send();
  expect(filling.changed).toEqual(["q"]);
  await filling.send();
  expect(host.onGone).toHaveBeenCalledOnce();
});

test("nothing goes on either when it changes while its recipients are chosen", async () => {
  const { filling, write } = fillTogether({});
  filling.form.recipients = { L1: [{ id: "a" }, { id: "b" }] as never };
  provide(VlModalService, {
    showChooseElement: async () => {
      // The look before the step has found nothing new by now. What stops the form is `mayGoOn`,
      // which asks `hasNews` again after the choice.
      write({ seen: "Ada" });
      return "a";
    },
  });
  await filling.send();
  expect([asked, filling.changed, filling.isSending]).toEqual([[], ["seen"], false]);
});

test.each([
  { case: "his words count", isYes: true, saved: "Tom", steps: ["FORWARD"] },
  { case: "he gives in, and reads it once more", isYes: false, saved: "Ada", steps: [] },
])("who sends an answer that was rewritten meanwhile is asked: $case", async (answer) => {
  const filled = fillTogether({ q: "Ada" });
  isMine = answer.isYes;
  await write(filled.filling, "Tom");
  await pass(60);
  // A whole minute does not overwrite "Ada": while the words are disputed, nothing is saved until
  // `send` has asked him.
  expect([filled.answer(), filled.filling.savingState]).toEqual(["Ada", "waiting"]);
  await filled.filling.send();
  expect([filled.answer(), asked]).toEqual([answer.saved, answer.steps]);
  expect(show).toHaveBeenCalledTimes(answer.isYes ? 0 : 1);
});

test("who has left before anybody could ask him can copy his words", async () => {
  const { filling, answer } = fillTogether({ q: "Ada" });
  // Without the pause in `write`: when `end` asks whose words count, nothing has been loaded and
  // there is no dispute yet. It shows up later, and the watcher in `keep` gives in for him.
  filling.form.items[0]!.value = "Tom";
  filling.end();
  await pass(1);
  expect([answer(), popup.content.input?.value.trim()]).toEqual(["Ada", "Tom"]);
  expect([filling.isUnfinished, hasKeptChanges()]).toEqual([false, false]);
});

test("what is missing, wrong or on its way holds the form up", async () => {
  const filling = fill();
  const showMistake = vi.spyOn(filling, "showMistake");
  await filling.send();
  expect([filling.isRefused, showMistake.mock.calls.length]).toEqual([true, 1]);
  await write(filling, "A");
  // `wasTried` is still set, but `isWrong` is worked out anew from the answers.
  expect(filling.isRefused).toBe(false);
  ends[0]!.resolve();
  await pass(0);
  filling.check.uploads.q = true;
  await filling.send();
  filling.check.uploads.q = false;
  filling.check.mistakes.q = "common.error.number";
  await filling.send();
  expect(asked).toEqual(["save A"]);
});

test("files that arrive when somebody has left are saved, and are there on coming back", async () => {
  const filling = fill();
  filling.check.uploads.q = true;
  filling.end();
  await pass(1);
  const find = () => inject(LeftForms).find(({ id }) => id === "f");
  expect(find()).toBe(filling);
  filling.form.items[0]!.value = "file";
  // The end of the upload sets off the watcher on `isUploading`, which saves although he has left.
  // Until that save is through, `isUnfinished` keeps the form findable.
  filling.check.uploads.q = false;
  await pass(0);
  expect([asked, find()]).toEqual([["save file"], filling]);
  ends[0]!.resolve();
  await pass(0);
  expect(find()).toBeUndefined();
});

test("whoever signs in next does not find what the person before has left", async () => {
  const filling = fill();
  await write(filling, "A");
  filling.end();
  const find = () => inject(LeftForms).find(({ id }) => id === "f");
  expect(find()).toBe(filling);
  // `isUnfinished` compares this number with the one from the form's construction, and is false
  // from here on although "A" is still unsaved.
  inject(UserService).signInNumber++;
  expect(find()).toBeUndefined();
});

test("visitors have nothing saved but what they send", async () => {
  const filling = fill({}, { isForVisitors: true });
  await write(filling, "A");
  await pass(60);
  expect(asked).toEqual([]);
  // There is no `SelfSaving` for visitors, so the step runs directly: it saves first, and forwards
  // once that is through.
  void filling.send();
  await pass(0);
  ends[0]!.resolve();
  await pass(0);
  ends[1]!.resolve();
  await pass(0);
  filling.end();
  await pass(60);
  expect(asked).toEqual(["save A", "FORWARD"]);
});

test("others only read a form; of a campaign, nobody is told which files it lacks", () => {
  const files = { ...question, id: "files", type: "UPLOAD_DOCUMENT" } as const;
  const items = [question, files];
  const others = fill({ items, flowState: "L1", assignedToMe: false });
  // Both questions show, but at L1 without being assigned they are read-only, so none is left to
  // answer.
  expect([others.questions.length, others.asked.length]).toEqual([2, 0]);
  const campaign = fill({ items, flowState: "L1", type: "campaign", assignedToMe: true });
  expect(campaign.questions.map(({ id }) => id)).toEqual(["q"]);
});
