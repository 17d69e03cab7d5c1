/*
 * Plays a back end in memory, with a line on which requests or answers get lost, and checks which
 * records stand there after somebody has tried again. What got no answer is noted by its wording,
 * and the next attempt with the same wording searches the list before it creates anything. The
 * clock is faked, because the age of attempts and records decides what counts as the same wish.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { wait } from "@/base/utils/wait";
import { createInList, createOnce } from "./create-once";
import { NO_ANSWER, RequestFailure, TIMED_OUT } from "./http-client";

interface Comment {
  id: string;
  text: string;
  author: string;
  createdAt: string;
  /**
   * Whatever a record says beyond its text: something sent along, something others add, or the
   * list it belongs to.
   */
  file?: string;
}

const DAY = 24 * 3_600_000;

let backEnd: Comment[];
const asked = vi.fn();

/** What becomes of a request on its way there, or of its answer on the way back. */
type Line = "sound" | "slow" | "answer lost" | "request lost" | "refuses";

/**
 * Ids follow the length of the list, so the first record is k0 and the second k1. They stay
 * distinct because no test removes a record.
 */
const write = (text: string, author = "me", at = Date.now()) => {
  const comment = { id: `k${backEnd.length}`, text, author, createdAt: new Date(at).toISOString() };
  backEnd.push(comment);
  return comment;
};

const failure = (status: number) =>
  new RequestFailure(status, undefined, {}, { method: "POST", url: "" });

const send = (...parameters: Parameters<typeof creationOf>) =>
  createOnce<Comment>(creationOf(...parameters));

/**
 * By default, known is a copy made at the call, as an app knows the list before it sends. The live
 * array would also show it what arrives later.
 */
function creationOf(
  text: string,
  line: Line,
  {
    known = backEnd.slice(),
    status = NO_ANSWER,
    file,
  }: { known?: Comment[]; status?: number; file?: string } = {},
): Parameters<typeof createOnce<Comment>>[0] {
  return {
    place: "a1",
    wanted: { text, author: "me", file },
    id: "id",
    known,
    async load() {
      // Counts the searches. Without a noted attempt there must be none.
      asked();
      return backEnd;
    },
    async create() {
      if (line === "refuses") throw failure(400);
      if (line === "request lost") throw failure(status);
      if (line === "slow") await wait(1000);
      const comment = Object.assign(write(text), { file });
      // Thrown after the record was written, so the sender can't tell this from a lost request.
      if (line === "answer lost") throw failure(status);
      return comment;
    },
  };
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
    // The first call had no attempt to search for, the second searched, and its answer cleared the
    // note before the third.
    expect(asked).toHaveBeenCalledOnce();
  },
);

test("what has not arrived is sent again, whatever the person had said before", async () => {
  write("Yes");
  await expect(send("Yes", "request lost")).rejects.toThrow();
  await expect(send("Yes", "request lost")).rejects.toThrow();
  // k0 said the same before the first attempt and was noted as known, so it is not mistaken for
  // the lost one.
  expect(await send("Yes", "sound")).toBe(backEnd[1]);

  // The others had not been loaded.
  write("No", "me", Date.now() - DAY);
  await expect(send("No", "request lost", { known: [] })).rejects.toThrow();
  // Here nothing was noted as known. Only its date rules out the earlier "No", which is more than
  // an hour older than the attempt.
  expect(await send("No", "sound")).toBe(backEnd[3]);
  expect(texts()).toBe("Yes Yes No No");
});

test("nobody looks after a refusal, for other words, or the day after", async () => {
  await expect(send("Yes", "refuses")).rejects.toThrow();
  await send("Yes", "sound");
  await expect(send("No", "answer lost")).rejects.toThrow();
  await send("No!", "sound");
  // An attempt that is exactly a day old would still count, hence one millisecond more.
  vi.setSystemTime(Date.now() + DAY + 1);
  await send("No", "sound");
  expect(asked).not.toHaveBeenCalled();
  expect(texts()).toBe("Yes No No! No");
});

test("whoever presses twice while it is on its way means one, and afterwards another", async () => {
  const both = Promise.all([send("+1", "slow"), send("+1", "slow")]);
  await vi.advanceTimersByTimeAsync(5000);
  // Both calls share one promise, so the set of their answers has a single record, the only one in
  // the list.
  expect(new Set(await both)).toEqual(new Set(backEnd));
  expect(texts()).toBe("+1");
  await send("+1", "sound");
  expect(texts()).toBe("+1 +1");
});

test("what was answered to one wish is no answer to another that says less", async () => {
  await expect(send("Call back", "request lost")).rejects.toThrow();
  await send("Call back", "sound", { file: "numbers" });
  // k0 would match, since a file that is not wanted is not compared. But when k0 was answered, its
  // id was added to those that the open attempt leaves out.
  expect(await send("Call back", "sound")).toBe(backEnd[1]);
  expect(backEnd.map(({ file }) => file)).toEqual(["numbers", undefined]);
});

test.each([
  { name: "the answer is lost", lines: ["answer lost", "sound"], sent: ["Yse", "Yes"] },
  {
    name: "the corrected one gets no answer either",
    lines: ["answer lost", "answer lost", "request lost", "sound"],
    sent: ["Yse", "Yes", "Yes!", "Yse"],
  },
  { name: "nothing has arrived", lines: ["request lost", "sound"], sent: ["Yse", "Yes"] },
] as const)(
  "what an editor corrects until it gets an answer is one record: $name",
  async (tries) => {
    const editor = {};
    const save = (text: string, line: Line, from = editor) =>
      createOnce<Comment>(creationOf(text, line), {
        editor: from,
        async save(arrived) {
          // A lost answer leaves the correction stored, a lost request leaves the record as it
          // was.
          if (line !== "request lost")
            Object.assign(
              backEnd.find(({ id }) => id === arrived.id)!,
              arrived,
            );
          if (line !== "sound") throw failure(NO_ANSWER);
          return arrived;
        },
      });
    for (const [index, line] of tries.lines.entries()) {
      const answer = save(tries.sent[index]!, line);
      if (line === "sound") expect(await answer).toEqual(backEnd[0]);
      else await expect(answer).rejects.toThrow();
      // Others see it already.
      if (backEnd[0]) backEnd[0].file = "numbers";
    }
    // In the second case "Yse" creates k0, and the later texts are saved into it. It is found by
    // its wording first and by its id from then on, as its text may have changed.
    expect(backEnd).toMatchObject([{ text: tries.sent.at(-1), file: "numbers" }]);
    await save("No", "sound");
    await expect(save("Yse", "answer lost", {})).rejects.toThrow();
    await save("Yes", "sound");
    // The corrected record, "No", the other editor's "Yse" and the last "Yes". An answer ends the
    // bond between an editor and its record.
    expect(backEnd).toHaveLength(4);
  },
);

test("what is to go to another list, and gets no answer twice, is one record", async () => {
  const editor = {};
  const save = (list: string, line: Line) =>
    createOnce<Comment>(
      {
        ...creationOf("Yes", line, { file: list }),
        load: async () => backEnd.filter(({ file }) => file === list),
      },
      {
        editor,
        async save(arrived) {
          if (line === "request lost") throw failure(NO_ANSWER);
          backEnd = backEnd.map((record) => (record.id === arrived.id ? arrived : record));
          return arrived;
        },
      },
    );
  await expect(save("mine", "answer lost")).rejects.toThrow();
  await expect(save("ours", "request lost")).rejects.toThrow();
  // The record still stands in "mine". The search in "ours" finds nothing and falls back on the
  // first list, so k0 is moved and not doubled.
  await save("ours", "sound");
  expect(backEnd.map(({ file }) => file)).toEqual(["ours"]);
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
  // k0 was known when the lost attempt began, so k1 is the one that arrived. The next call creates
  // k2 and picks it from the whole list as the one not known before.
  expect(await add("Yes")).toBe(backEnd[1]);
  expect(await add("Yes")).toBe(backEnd[2]);
  expect(texts()).toBe("Yes Yes Yes");
});
