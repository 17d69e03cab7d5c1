/*
 * Drives one SelfSaving over a real EditedRecord under fake timers, with a save whose promises
 * stay open until a test settles them. Typing changes the draft, the watcher in SelfSaving starts
 * a save, and `sent` and `ends` get one entry each per save, so `ends[1]` settles the save of
 * `sent[1]`. A test therefore decides what happens during a save, in the five-second pause after
 * it, or once the editor has been left.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { EditedRecord } from "@/base/records/edited-record";
import { RequestFailure } from "@/base/requests/http-client";
import { UserService } from "@/base/session/user.service";
import { generateUuid } from "@/base/utils/generate-uuid";
import { inject, provide } from "@/registry";
import { SelfSaving } from "./self-saving";

const onFailure = vi.fn();
const onLost = vi.fn();
const check = vi.fn();
/** What was sent, and how each save ends. */
let sent: string[];
let ends: { resolve(): void; reject(error: unknown): void }[];
let name: string;
let edited: EditedRecord<{ text: string }>;
let saving: SelfSaving;

/**
 * The async variant also lets promises go on between timers, so `pass(0)` is enough for what
 * follows a settled save.
 */
const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);
const refused = (status: number) => new RequestFailure(status, {}, {}, { method: "PUT", url: "" });

async function type(text: string): Promise<void> {
  // The 20 ms after it let the watcher and the wait for drawing finish, so a save that is due has
  // begun when this resolves.
  edited.draft.text = text;
  await pass(0.02);
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.resetAllMocks();
  provide(UserService, { signInNumber: 1 });
  [sent, ends] = [[], []];
  // The set of those that hear of saves outlives a test. With a name of its own, no instance left
  // over from an earlier test reacts.
  name = generateUuid();
  edited = new EditedRecord({ text: "" });
  const save = ({ text }: { text: string }) => {
    sent.push(text);
    return new Promise<void>((resolve, reject) => ends.push({ resolve, reject }));
  };
  saving = new SelfSaving({
    name,
    // A getter, since SelfSaving watches it: a plain value would stay as it was at construction.
    get hasChanges() {
      return edited.hasChanges;
    },
    save: () => edited.save(save),
    // SelfSaving calls `catch` on the answer, so the bare mock, which returns undefined, needs the
    // async wrapper.
    check: async (isOfOtherWindow) => check(isOfOtherWindow),
    onFailure,
    onLost,
  });
});

afterEach(() => saving.end());

test("who goes on typing is saved at once, and then after a pause, one save at a time", async () => {
  expect(saving.state).toBeUndefined();
  await type("a");
  await type("ab");
  await pass(60);
  expect(sent).toEqual(["a"]);
  ends[0]!.resolve();
  await pass(4);
  await type("abc");
  // 4.02 s into the pause "abc" still waits; one second later the 5 s are over. "ab" is never sent
  // by itself.
  expect([sent, saving.state]).toEqual([["a"], "waiting"]);
  await pass(1);
  expect(sent).toEqual(["a", "abc"]);
  ends[1]!.resolve();
  await pass(60);
  expect([sent.length, saving.state]).toEqual([2, "saved"]);
});

test("who leaves during a save has the rest sent after it", async () => {
  await type("a");
  await type("ab");
  saving.end();
  await pass(60);
  expect(sent).toEqual(["a"]);
  ends[0]!.resolve();
  // No pause here: `end()` has been waiting behind the running save and goes on as soon as that
  // settles.
  await pass(0);
  expect(sent).toEqual(["a", "ab"]);
});

test("after the pause it looks whether all is still there, also for who has left", async () => {
  check.mockImplementationOnce(() => (edited.draft.text = "a again"));
  await type("a");
  saving.end();
  ends[0]!.resolve();
  await pass(4);
  expect([check.mock.calls.length, sent.length]).toEqual([0, 1]);
  await pass(1);
  expect(sent).toEqual(["a", "a again"]);
  ends[1]!.resolve();
  await pass(60);
  expect([sent.length, check.mock.calls.length]).toEqual([2, 2]);
});

test("whoever turns to another window finds all of it there, and what that saves is shown here at once", async () => {
  await type("a");
  ends[0]!.resolve();
  await type("ab");
  dispatchEvent(new Event("blur"));
  await pass(0);
  expect(sent).toEqual(["a", "ab"]);
  ends[1]!.resolve();
  await pass(0);
  await saving.hear("another");
  await saving.hear(name);
  // The other name is ignored, and the check that follows a pause isn't due yet, so the only call
  // comes from `hear(name)`.
  expect(check.mock.calls).toEqual([[true]]);
});

test("what fails is told and tried again, but not what is there no more", async () => {
  await type("a");
  ends[0]!.reject(refused(500));
  await pass(5);
  // While the editor is open even a 400 is tried again, as the person can still mend the text;
  // only the 409 ends it.
  ends[1]!.reject(refused(400));
  await pass(5);
  expect([sent, onFailure.mock.calls.length]).toEqual([["a", "a", "a"], 2]);
  ends[2]!.reject(refused(409));
  await pass(60);
  await type("ab");
  saving.end();
  await pass(60);
  expect([sent.length, onFailure.mock.calls.length, saving.state]).toEqual([3, 2, undefined]);
  expect(onLost).toHaveBeenCalledOnce();
});

test("a send waits for the save that is on its way. None follows, unless it was broken off", async () => {
  const send = vi.fn(async () => false);
  await type("a");
  const first = saving.send(send);
  await type("ab");
  expect(send).not.toHaveBeenCalled();
  ends[0]!.resolve();
  expect(await first).toBe(false);
  await pass(5);
  expect(sent).toEqual(["a", "ab"]);
  ends[1]!.resolve();
  await saving.send(async () => true);
  await type("abc");
  saving.end();
  await pass(60);
  expect(sent).toEqual(["a", "ab"]);
});

test("who has left hears of what can never be saved; everything else is tried until it is", async () => {
  await type("a");
  saving.end();
  // None of these is final, so four failures make five sends.
  for (const status of [500, 503, 0, 502]) {
    ends.at(-1)!.reject(refused(status));
    await pass(5);
  }
  expect([sent.length, onLost.mock.calls.length]).toEqual([5, 0]);
  ends.at(-1)!.reject(refused(400));
  await pass(60);
  expect([sent.length, onLost.mock.calls.length]).toEqual([5, 1]);
});

test("nothing is saved for the next sign-in", async () => {
  inject(UserService).signInNumber++;
  await type("a");
  saving.end();
  await pass(60);
  expect(sent).toEqual([]);
});
