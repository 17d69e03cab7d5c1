/*
 * Runs GroupMessages against a back end that is only an array of numbers, where number 7 stands
 * for the message m7 with the client id c7. Tests change the array to play what happened while
 * nobody listened, and call `receive` for the live line and `save` for the answer to a sent
 * message. The expected lists show pages of 25 messages. The rule behind most tests is that the
 * messages held form one stretch without a gap.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { GroupMessages } from "./group-messages";
import type { ChatMessage, Message } from "./message";

/** What the back end has, by the number of each message. */
let backEnd: number[];
/**
 * The number also serves as the creation date. Messages still to be sent are made with 0 and their
 * own ids, so they would come first if the date alone decided.
 */
const message = (number: number, changes: Partial<ChatMessage> = {}) =>
  ({
    id: `m${number}`,
    cmId: `c${number}`,
    creationDate: number,
    content: "",
    ...changes,
  }) as ChatMessage;
const numberOf = (id: string) => Number(id.slice(1));
let fails: boolean;
let hidden: (number: number) => Partial<ChatMessage>;
/**
 * Being async, it turns the throw into a rejection, as a lost line would. The numbers are picked
 * when the request is made, so later changes of the array don't alter an answer under way.
 */
const page = async (numbers: number[]): Promise<Message[]> => {
  if (fails) throw new Error("No line");
  return numbers.map((number) => message(number, hidden(number)));
};

let group: GroupMessages;
beforeEach(() => {
  fails = false;
  hidden = () => ({});
  backEnd = range(1, 100);
  group = new GroupMessages({
    newest: (count) => page(backEnd.slice(-count)),
    before: (id, count) => page(backEnd.filter((n) => n < numberOf(id)).slice(-count)),
    after: (id, count) => page(backEnd.filter((n) => n > numberOf(id)).slice(0, count)),
    // Reaches to both sides: a count of 25 around m500 gives m476 to m524. For a number far from
    // all others the answer is empty.
    around: (id, count) => page(backEnd.filter((n) => Math.abs(n - numberOf(id)) < count)),
  });
});

function range(from: number, to: number): number[] {
  return Array.from({ length: to - from + 1 }, (_, index) => from + index);
}
const shown = () => group.shown.map(({ id }) => id);
const ids = (from: number, to: number) => range(from, to).map((n) => `m${n}`);

test("after a while without a line, what was missed, changed and deleted is as it should be", async () => {
  await group.refresh();
  expect(shown()).toEqual(ids(76, 100));
  await group.loadOlder();
  group.change("m99", { content: "old" });
  // While the line was down, 98 and 100 were deleted and 101 was written. 102 came over the live
  // line and is missing in the answer, but it is newer than all of that and has to stay.
  backEnd = [...range(1, 97), 99, 101];
  group.receive(message(102));
  await group.refresh();
  expect(shown()).toEqual([...ids(51, 97), "m99", "m101", "m102"]);
  expect(group.find("m99")!.content).toBe("");

  // Too much was missed: a stretch with a gap in it would lie.
  backEnd = range(1, 300);
  group.receive(message(0, { id: "temp_id_new", cmId: "new", state: "error" }));
  await group.refresh();
  // The newest page begins at 276, far beyond the 102 known so far, so the old stretch is dropped.
  // The unsent message is unknown to the back end and stays.
  expect(shown()).toEqual([...ids(276, 300), "temp_id_new"]);
});

test("a message that was deleted while somebody was away goes, also where it stands above the newest page", async () => {
  await group.refresh();
  await group.loadOlder();
  await group.loadOlder();
  // The newest 25 are now 82 to 106, so neither 30 nor 60 lies within that page. The refresh has
  // to compare the whole stretch from 26 on.
  backEnd = backEnd.filter((number) => number !== 30 && number !== 60).concat(range(101, 106));
  await group.refresh();
  const left = ids(26, 106).filter((id) => id !== "m30" && id !== "m60");
  expect(shown()).toEqual(left);
});

test("a load that has failed leaves no gap behind, whatever the live line has brought since", async () => {
  await group.refresh();
  backEnd = range(1, 130);
  fails = true;
  await expect(group.refresh()).rejects.toThrow();
  for (const number of range(121, 130)) group.receive(message(number));
  // Here the gap from 101 to 120 is there for the moment. The next refresh must not take m130 as
  // proof that nothing is missing before it.
  expect(shown().slice(-11, -9)).toEqual(["m100", "m121"]);
  fails = false;
  await group.refresh();
  expect([shown(), group.hasOlder]).toEqual([ids(106, 130), true]);
});

test("messages that are not for people count for a page, and never show", async () => {
  const content = JSON.stringify({ type: "GROUP_INVITATION" });
  hidden = (number) => (number % 2 ? { systemMessage: true, content } : {});
  await group.refresh();
  // Of 76 to 100 only the 13 even numbers show, yet the page was full, so there is more to load.
  expect([shown().length, group.hasOlder]).toEqual([13, true]);
  await group.loadOlder();
  expect(shown()[0]).toBe("m52");
  // Many have joined a new group: no page may be the last because nothing in it shows.
  hidden = () => ({ systemMessage: true, content });
  // The first two pages bring 26 to 50 and 1 to 25, and the third finds nothing older.
  for (let pages = 0; pages < 3; pages++) await group.loadOlder();
  expect([shown()[0], group.hasOlder]).toEqual(["m52", false]);
});

test("a message that was sent exists once, whichever way it comes back first", async () => {
  await group.refresh();
  group.receive(message(0, { id: "temp_id_a", cmId: "a", state: "sending" }));
  expect(shown().at(-1)).toBe("temp_id_a");
  // Saved twice, as the answer to sending and the live line may both bring it. The client id ties
  // each to the unsent message.
  group.save("a", message(101, { cmId: "a" }));
  group.save("a", message(101, { cmId: "a" }));
  backEnd.push(101);
  await group.refresh();
  expect(shown()).toEqual(ids(76, 101));
});

test("the sign that a message was sent goes, and takes no other one with it", () => {
  vi.useFakeTimers();
  for (const number of [101, 102]) {
    group.receive(message(0, { id: `temp_id_${number}`, cmId: `c${number}`, state: "sending" }));
    group.save(`c${number}`, message(number));
  }
  group.change("m102", { state: "deleting" });
  vi.advanceTimersByTime(3000);
  // After three seconds the first message has lost its sign. The second was given another state in
  // the meantime, which the timer must leave alone.
  expect(group.messages.map(({ state }) => state)).toEqual([undefined, "deleting"]);
  vi.useRealTimers();
});

test("messages without a sign of their sender are never taken for one another", async () => {
  await group.refresh();
  group.receive(message(101, { cmId: "" }));
  expect(group.findSent("")).toBeUndefined();
});

test("the page holds one stretch of a long chat, and asks again for what it has let go", async () => {
  backEnd = range(1, 1000);
  await group.refresh();
  group.isFollowing = false;
  for (let pages = 0; pages < 15; pages++) await group.loadOlder();
  // Fifteen pages before 976 lead back to 601. Only 150 messages are held, so the stretch ends at
  // m750 and the newer ones have been let go.
  expect([group.messages.length, group.hasNewer]).toEqual([150, true]);
  group.receive(message(1001));
  // The new message doesn't follow on m750, so it is counted as unseen and not shown.
  expect([shown().at(-1), group.unseen]).toEqual(["m750", 1]);
  await group.showNewest();
  expect([shown().at(-1), group.hasNewer]).toEqual(["m1000", false]);
});

test("what is still to be sent stays at the end, wherever the reader goes", async () => {
  backEnd = range(1, 1000);
  await group.refresh();
  group.receive(message(0, { id: "temp_id_c1002", cmId: "c1002", state: "error" }));
  group.receive(message(1001));
  expect(shown().slice(-2)).toEqual(["m1001", "temp_id_c1002"]);
  await group.showAround("m500");
  expect(shown().at(-1)).toBe("temp_id_c1002");
  for (let pages = 0; pages < 15; pages++) await group.loadOlder();
  await group.loadNewer();
  expect(shown().at(-1)).toBe("temp_id_c1002");

  // Sent from there, it has its place among those that are missing here.
  group.save("c1002", message(1002));
  backEnd.push(1001, 1002);
  await group.showNewest();
  expect(shown().slice(-2)).toEqual(["m1001", "m1002"]);
});

test("whoever reads old messages keeps them when too much was missed, and finds the rest below", async () => {
  await group.refresh();
  group.isFollowing = false;
  backEnd = range(1, 200);
  await group.refresh();
  // The newest page starts at 176 and doesn't touch m100. A reader who isn't following keeps the
  // old stretch, and hasNewer tells that more lies below.
  expect([shown().at(-1), group.hasNewer]).toEqual(["m100", true]);
  while (group.hasNewer) await group.loadNewer();
  expect(shown()).toEqual(ids(76, 200));
});

test("an answer that was made before a change does not undo it", async () => {
  await group.refresh();
  const known = group.find("m90");
  const refreshed = group.refresh();
  // Changed after the request was made but before its answer is taken in, so the answer is older
  // than the change. It also must not replace m90, which has stayed the same, with a new object.
  group.change("m99", { content: "deleted" });
  await refreshed;
  expect([group.find("m99")!.content, group.find("m90") === known]).toEqual(["deleted", true]);
  await group.refresh();
  // This request was made after the change, so what the back end says counts again.
  expect(group.find("m99")!.content).toBe("");
});

test("a quoted message that is gone leaves the reader where he is", async () => {
  await group.refresh();
  // Nothing is found around m1000, so the answer is false and the stretch on show is not replaced.
  expect(await group.showAround("m1000")).toBe(false);
  expect(shown()).toEqual(ids(76, 100));
});

test("whoever loses the line while the newest messages are on their way is away all the same", async () => {
  const answer = group.refresh();
  // Comes while the answer is under way, so that answer must not end the absence. Only a refresh
  // begun afterwards does.
  group.lookAway();
  await answer;
  expect(group.isAway).toBe(true);
  await group.refresh();
  expect(group.isAway).toBe(false);
});

test("what the person has sent says nothing of what others wrote while the line was down", async () => {
  await group.refresh();
  backEnd = range(1, 140);
  group.receive(message(0, { id: "temp_id_c140", cmId: "c140", state: "sending" }));
  // The person's own m140 is now the last one held, although 101 to 139 are missing. The refresh
  // must not take it for the end of an unbroken stretch, and so starts afresh with 116 to 140.
  group.save("c140", message(140));
  await group.refresh();
  expect(shown()).toEqual(ids(116, 140));
});
