import { beforeEach, expect, test, vi } from "vitest";
import { EditedRecord } from "@/base/records/edited-record";
import { RequestFailure } from "@/base/requests/http-client";
import { UserService } from "@/base/session/user.service";
import { inject, provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { SelfSaving } from "./self-saving";

const warning = vi.fn();
/** What was sent, and how each save ends. */
let sent: string[];
let ends: { resolve(): void; reject(error: unknown): void }[];
let edited: EditedRecord<{ text: string }>;
let saving: SelfSaving<{ text: string }>;

const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);
const refused = (status: number) => new RequestFailure(status, {}, {}, { method: "PUT", url: "" });

async function type(text: string): Promise<void> {
  edited.draft.text = text;
  await pass(0.02);
}

beforeEach(() => {
  vi.useFakeTimers();
  warning.mockReset();
  provide(NotificationFactory, { warning });
  provide(UserService, { signInNumber: 1 });
  [sent, ends] = [[], []];
  edited = new EditedRecord({ text: "" });
  saving = new SelfSaving(edited, ({ text }) => {
    sent.push(text);
    return new Promise<void>((resolve, reject) => ends.push({ resolve, reject }));
  });
});

test("who goes on typing is saved at once, and then after a pause, one save at a time", async () => {
  expect(saving.state).toBeUndefined();
  await type("a");
  await type("ab");
  await pass(60);
  expect(sent).toEqual(["a"]);
  ends[0]!.resolve();
  await pass(4);
  await type("abc");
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
  await pass(0);
  expect(sent).toEqual(["a", "ab"]);
});

test("what fails is told and tried again, but not what is there no more", async () => {
  await type("a");
  ends[0]!.reject(refused(500));
  await pass(5);
  expect([sent, warning.mock.calls.length]).toEqual([["a", "a"], 1]);
  ends[1]!.reject(refused(409));
  await pass(60);
  await type("ab");
  saving.end();
  await pass(60);
  expect([sent.length, warning.mock.calls.length, saving.state]).toEqual([2, 1, undefined]);
});

test("who has no line for minutes is told once, and all is saved when it is back", async () => {
  await type("a");
  for (let index = 0; index < 20; index++) {
    ends.at(-1)!.reject(refused(0));
    await type(`a${index}`);
    await pass(5);
  }
  expect(warning).toHaveBeenCalledOnce();
  ends.at(-1)!.resolve();
  await pass(0);
  expect([sent.at(-1), saving.state]).toEqual(["a19", "saved"]);
  await type("b");
  await pass(5);
  ends.at(-1)!.reject(refused(0));
  await pass(0);
  expect(warning).toHaveBeenCalledTimes(2);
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

test("who has left hears once of what is refused, and nothing is saved for the next sign-in", async () => {
  await type("a");
  saving.end();
  ends[0]!.reject(refused(500));
  await pass(60);
  expect([sent.length, warning.mock.calls.length]).toEqual([1, 1]);

  const other = new SelfSaving(edited, async ({ text }) => sent.push(text));
  inject(UserService).signInNumber++;
  await type("ab");
  other.end();
  await pass(60);
  expect(sent).toEqual(["a"]);
});
