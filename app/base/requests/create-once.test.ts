import { beforeEach, expect, test, vi } from "vitest";
import { wait } from "@/base/utils/wait";
import { createInList, createOnce } from "./create-once";
import { NO_ANSWER, RequestFailure, TIMED_OUT } from "./http-client";

interface Comment {
  id: string;
  text: string;
  author: string;
  createdAt: string;
  file?: string;
}

const DAY = 24 * 3_600_000;

let backEnd: Comment[];
const asked = vi.fn();

/** What becomes of a request on its way there, or of its answer on the way back. */
type Line = "sound" | "slow" | "answer lost" | "request lost" | "refuses";

const write = (text: string, author = "me", at = Date.now()) => {
  const comment = { id: `k${backEnd.length}`, text, author, createdAt: new Date(at).toISOString() };
  backEnd.push(comment);
  return comment;
};

function send(
  text: string,
  line: Line,
  {
    known = backEnd.slice(),
    status = NO_ANSWER,
    file,
  }: { known?: Comment[]; status?: number; file?: string } = {},
) {
  return createOnce<Comment>({
    place: "a1",
    wanted: { text, author: "me", file },
    id: "id",
    known,
    async load() {
      asked();
      return backEnd;
    },
    async create() {
      const failure = (code: number) =>
        new RequestFailure(code, undefined, {}, { method: "POST", url: "" });
      if (line === "refuses") throw failure(400);
      if (line === "request lost") throw failure(status);
      if (line === "slow") await wait(1000);
      const comment = Object.assign(write(text), { file });
      if (line === "answer lost") throw failure(status);
      return comment;
    },
  });
}

const texts = () => backEnd.map(({ text }) => text).join(" ");

beforeEach(() => {
  vi.useFakeTimers({ now: 10 * DAY });
  asked.mockClear();
  backEnd = [];
});

test.each([NO_ANSWER, TIMED_OUT, 500, 502, 504])(
  "what has arrived is not sent again after status %i",
  async (status) => {
    write("Yes", "tom");
    await expect(send("Yes", "answer lost", { status })).rejects.toThrow();
    expect(await send("Yes", "sound")).toBe(backEnd[1]);
    expect(texts()).toBe("Yes Yes");
    // Whoever has got an answer means another one.
    expect(await send("Yes", "sound")).toBe(backEnd[2]);
    expect(asked).toHaveBeenCalledOnce();
  },
);

test("what has not arrived is sent again, whatever the person had said before", async () => {
  write("Yes");
  await expect(send("Yes", "request lost")).rejects.toThrow();
  await expect(send("Yes", "request lost")).rejects.toThrow();
  expect(await send("Yes", "sound")).toBe(backEnd[1]);

  // The others had not been loaded.
  write("No", "me", Date.now() - DAY);
  await expect(send("No", "request lost", { known: [] })).rejects.toThrow();
  expect(await send("No", "sound")).toBe(backEnd[3]);
  expect(texts()).toBe("Yes Yes No No");
});

test("nobody looks after a refusal, for other words, or the day after", async () => {
  await expect(send("Yes", "refuses")).rejects.toThrow();
  await send("Yes", "sound");
  await expect(send("No", "answer lost")).rejects.toThrow();
  await send("No!", "sound");
  vi.setSystemTime(Date.now() + DAY + 1);
  await send("No", "sound");
  expect(asked).not.toHaveBeenCalled();
  expect(texts()).toBe("Yes No No! No");
});

test("whoever presses twice while it is on its way means one, and afterwards another", async () => {
  const both = Promise.all([send("+1", "slow"), send("+1", "slow")]);
  await vi.advanceTimersByTimeAsync(5000);
  expect(new Set(await both)).toEqual(new Set(backEnd));
  expect(texts()).toBe("+1");
  await send("+1", "sound");
  expect(texts()).toBe("+1 +1");
});

test("what was answered to one wish is no answer to another that says less", async () => {
  await expect(send("Call back", "request lost")).rejects.toThrow();
  await send("Call back", "sound", { file: "numbers" });
  expect(await send("Call back", "sound")).toBe(backEnd[1]);
  expect(backEnd.map(({ file }) => file)).toEqual(["numbers", undefined]);
});

test("where the back end answers a whole list, the new record is found in it, also by the next attempt", async () => {
  const add = (text: string, isLost = false) =>
    createInList<Comment & { parts?: object[] }>({
      place: "a1",
      // Marks of what has no id yet are others the next time.
      wanted: { text, parts: [{ tempId: Math.random(), name: "One" }] },
      id: "id",
      known: backEnd.slice(),
      load: async () => backEnd,
      async create() {
        Object.assign(write(text), { parts: [{ id: "p1", name: "One" }] });
        if (isLost) throw new RequestFailure(NO_ANSWER, undefined, {}, { method: "POST", url: "" });
        return backEnd;
      },
    });
  await add("Yes");
  await expect(add("Yes", true)).rejects.toThrow();
  expect(await add("Yes")).toBe(backEnd[1]);
  expect(await add("Yes")).toBe(backEnd[2]);
  expect(texts()).toBe("Yes Yes Yes");
});
