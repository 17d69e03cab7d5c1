/*
 * Tests how changes, completions and drafts of tasks work together with the cache and a back end
 * that exists in memory. Each test starts with three tasks, a clock at zero and an empty record of
 * what was sent; `load` then brings the tasks into the cache. Tests play other people by altering
 * `backEnd` directly, and let time pass by moving the fake clock, since requests and the
 * completion queue both wait on timers.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { NO_ANSWER, RequestFailure } from "@/base/requests/http-client";
import { UserService } from "@/base/session/user.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { TenantProperties } from "@/base/tenant/tenant-properties";
import { inject, provide } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { CompletionQueueService } from "./completion-queue.service";
import { TaskDraft } from "./editor/task-draft";
import type { EditableTask, Task, TaskComment, TaskContainer } from "./task";
import { TaskChangesService } from "./task-changes.service";
import { TaskContainersService } from "./task-containers.service";
import { TasksCacheService } from "./tasks-cache.service";
import { TasksDataService } from "./tasks-data.service";

const task = (id: string, more: Partial<Task> = {}): Task => ({
  id,
  title: id,
  state: "CREATED",
  containerId: "l1",
  ...more,
});

/**
 * The tasks as the server has them. A change made here reaches the cache with the next loading.
 */
let backEnd: Task[];
/** What was sent, and when, in seconds. */
let sent: { at: number; id: string; body: EditableTask }[];
/**
 * Ids of the tasks whose updates fail.
 */
let refused: string[];
const error = vi.fn(async () => undefined);
const gone = vi.fn(async () => undefined);

beforeEach(() => {
  // Starting at zero makes `at` in `sent` the seconds since the test began.
  vi.useFakeTimers({ now: 0 });
  // The extra fields of "b" are there to show that they are not sent back with an update.
  backEnd = [task("a"), task("b", { watched: true, comments: [], historyEntries: [] }), task("c")];
  sent = [];
  refused = [];
  error.mockClear();
  provide(UserService, { signInNumber: 1, signedIn: () => true, getUserId: () => "me" });
  provide(TenantConfigurationService, {
    getTenantProperties: () => ({ taskEnabled: true }) as TenantProperties,
  });
  provide(NotificationFactory, {
    error,
    unexpectedError: error,
    gone,
    hide: () => undefined,
    // Runs the question straight away, as no notification has to make room for it here.
    interruptedBy: (question) => question(),
  });
  provide(TasksDataService, {
    // Copies are handed out, or a change in the cache would alter the server's tasks as well.
    loadTasks: async () => structuredClone(backEnd),
    async loadTask(id) {
      const found = backEnd.find((one) => one.id === id);
      if (!found) throw new RequestFailure(404, undefined, {}, { method: "GET", url: "" });
      return structuredClone(found);
    },
    loadTaskContainers: async () => [],
    loadTags: async () => [],
    async updateTask(id, body) {
      // Recorded before the wait and the refusal, so `sent` counts failed updates too.
      sent.push({ at: Date.now() / 1000, id, body: structuredClone(body) });
      // Each update takes 100 ms, which leaves room for other things to happen while it is under
      // way.
      await new Promise((resolve) => setTimeout(resolve, 100));
      if (refused.includes(id))
        throw new RequestFailure(500, undefined, {}, { method: "PUT", url: "" });
      // Built from the body and the defaults, not from the stored task: a field that the body
      // leaves out is lost. This is how the tests notice an incomplete body.
      const saved = { ...task(id), ...body } as Task;
      backEnd = backEnd.map((one) => (one.id === id ? saved : one));
      return saved;
    },
  });
});

const cache = () => inject(TasksCacheService);
const openIds = () =>
  cache()
    .getCachedUncompletedTasks()
    .map((wrapper) => wrapper.task.id)
    .join("");
async function load(): Promise<void> {
  cache().refreshTasks();
  // Moves no time, but lets the promises of the refresh settle.
  await vi.advanceTimersByTimeAsync(0);
}

test("what is ticked is completed two seconds after the last tick; what fails is back, and open", async () => {
  await load();
  const queue = inject(CompletionQueueService);
  const [a, b, c] = ["a", "b", "c"].map((id) => cache().getCachedTask(id)!);
  queue.toggle(a!);
  await vi.advanceTimersByTimeAsync(1000);
  queue.toggle(b!);
  await vi.advanceTimersByTimeAsync(1000);
  queue.toggle(c!);
  await vi.advanceTimersByTimeAsync(500);
  queue.toggle(b!);
  refused = ["c"];
  // The clock now stands at 4.79 seconds. The last toggle was at 2.5, and it began the wait anew
  // although it took a tick away.
  await vi.advanceTimersByTimeAsync(2290);
  expect(sent).toEqual([]);
  expect([a, b, c].map((one) => queue.isTicked(one!))).toEqual([true, false, true]);

  await vi.advanceTimersByTimeAsync(20);
  expect(sent).toEqual([
    { at: 4.8, id: "a", body: expect.objectContaining({ state: "COMPLETED" }) },
    { at: 4.8, id: "c", body: expect.objectContaining({ state: "COMPLETED" }) },
  ]);
  // Both tasks leave the list when they are sent, before the server has answered.
  expect(openIds()).toBe("b");
  await vi.advanceTimersByTimeAsync(200);
  // The answer for "c" was a refusal, so it returns to the list behind "b".
  expect(openIds()).toBe("bc");
  expect(queue.isTicked(c!)).toBe(false);
  expect(error).toHaveBeenCalledTimes(1);

  refused = [];
  await Promise.all([
    inject(TaskChangesService).updateTask(c!, { priority: 1 }),
    vi.advanceTimersByTimeAsync(200),
  ]);
  // A later change sends the open state again, so the failed completion has left no trace in the
  // task.
  expect(sent.at(-1)!.body).toMatchObject({ state: "CREATED", priority: 1 });
});

test("changes of one task follow each other, and none is lost, whatever comes in between", async () => {
  await load();
  const changes = inject(TaskChangesService);
  const b = cache().getCachedTask("b")!;
  // Somebody else has just changed it, too.
  backEnd[1]!.description = "Two litres";
  const works = [
    changes.updateTask(b, { attachmentIds: ["d1"] }),
    changes.updateTask(b, { attachmentIds: ["d1", "d2"] }),
    changes.updateTask(b, { title: "Buy milk" }),
  ];
  await vi.advanceTimersByTimeAsync(50);
  // The first update is still on its way, so the server's task has none of the three changes. The
  // refresh must not take them from the screen.
  cache().refreshTasks();
  await vi.advanceTimersByTimeAsync(0);
  expect(b.task).toMatchObject({ title: "Buy milk", attachmentIds: ["d1", "d2"] });
  // The updates run one after another at 100 ms each, so 400 ms suffice for all three.
  await Promise.all([...works, vi.advanceTimersByTimeAsync(400)]);
  // The third change touches the title alone, yet its body carries both attachments from the
  // change before.
  expect(sent.map(({ body }) => body.attachmentIds?.length)).toEqual([1, 2, 2]);
  // The description came from somebody else after the loading, so it can be in the first body only
  // if the task was read again before sending.
  expect(sent.map(({ body }) => body.description)).toEqual(Array(3).fill("Two litres"));
  expect(b.task).toMatchObject({ title: "Buy milk", attachmentIds: ["d1", "d2"] });
  for (const field of ["comments", "historyEntries", "watched", "trash", "createdBy"]) {
    expect(sent.at(-1)!.body).not.toHaveProperty(field);
  }
});

test("while nobody knows what others have made of a task, nothing is saved over it", async () => {
  await load();
  const changes = inject(TaskChangesService);
  const b = cache().getCachedTask("b")!;
  backEnd[1]!.description = "Two litres";
  const lost = new RequestFailure(500, undefined, {}, { method: "GET", url: "" });
  // Fails one reading; the next call reaches the normal `loadTask` again.
  vi.spyOn(inject(TasksDataService), "loadTask").mockRejectedValueOnce(lost);
  const first = changes.updateTask(b, { priority: 1 }).catch(() => "not saved");
  const second = changes.updateTask(b, { title: "Buy milk" });
  await vi.advanceTimersByTimeAsync(200);
  // One body was sent, that of the second change: the first stopped when the task could not be
  // read, and it did not block the one waiting behind it.
  expect([await first, (await second).task.title, sent.length]).toEqual([
    "not saved",
    "Buy milk",
    1,
  ]);
  expect(backEnd[1]).toMatchObject({ title: "Buy milk", description: "Two litres" });
  expect(backEnd[1]!.priority).toBeUndefined();
});

test("what others save while a change gets no answer stays when the next one is saved", async () => {
  await load();
  const changes = inject(TaskChangesService);
  const b = cache().getCachedTask("b")!;
  // Somebody else saves during the request, and then no answer comes, so it is open what the
  // server has now.
  vi.spyOn(inject(TasksDataService), "updateTask").mockImplementationOnce(async () => {
    backEnd[1]!.description = "Two litres";
    throw new RequestFailure(NO_ANSWER, undefined, {}, { method: "PUT", url: "" });
  });
  const first = changes.updateTask(b, { priority: 1 }).catch(() => undefined);
  const second = changes.updateTask(b, { title: "Buy milk" });
  await Promise.all([first, second, vi.advanceTimersByTimeAsync(200)]);
  // The description survives because the second change starts from the server's present task and
  // not from the one known before.
  expect(backEnd[1]).toMatchObject({ title: "Buy milk", description: "Two litres" });
});

test("of two people who change one task, nobody loses anything", async () => {
  const people = (...userIds: string[]) => ({ userIds, userGroupIds: [] });
  backEnd = [
    task("a", { attachmentIds: ["d1"], tagIds: ["x"], assigneeRestriction: people("me") }),
  ];
  await load();
  const a = cache().getCachedTask("a")!;
  // The draft is made before the others save, so its starting point is the old task.
  const draft = new TaskDraft("", a);
  draft.change({ tagIds: ["x", "mine"] });
  const theirs = {
    attachmentIds: ["d1", "theirs"],
    tagIds: ["x", "theirs"],
    assigneeRestriction: people("me", "her"),
    dueDate: "2026-03-05T23:00:00.000Z",
  };
  Object.assign(backEnd[0]!, theirs);
  const changes = inject(TaskChangesService);
  // The three changes start from the same old task and touch different fields. Where others have
  // altered the same list, additions from both sides have to be kept.
  const works = [
    changes.updateTask(a, { attachmentIds: ["d1", "mine"] }),
    changes.updateTask(a, { assigneeRestriction: people() }),
    draft.send(),
  ];
  // Written after `send` was called, so it is not part of that sending. The title on the server
  // stays "a", and the draft still has something to save.
  draft.write({ optionalTitle: "typed on", content: "", embeddedGalleryIds: [] });
  await Promise.all([...works, vi.advanceTimersByTimeAsync(400)]);
  expect(backEnd[0]).toMatchObject({
    title: "a",
    attachmentIds: ["d1", "theirs", "mine"],
    tagIds: ["x", "theirs", "mine"],
    assigneeRestriction: people("her"),
    dueDate: theirs.dueDate,
  });
  expect(draft.hasChanges).toBe(true);
});

test("whoever would replace a text that others have written is asked first, and keeps his own after a no", async () => {
  const confirm = vi.fn(async () => false);
  provide(VlPopupService, { confirm: confirm as never });
  backEnd = [task("a", { description: "<p>One<br></p>" })];
  await load();
  const draft = new TaskDraft("", cache().getCachedTask("a"));
  // The editor writes the stored text without its line break. This text becomes the starting
  // point, so the difference does not look like something the person has written.
  draft.begin({ optionalTitle: "a", content: "<p>One</p>", embeddedGalleryIds: [] });
  const save = async (optionalTitle: string, content: string) => {
    draft.write({ optionalTitle, content, embeddedGalleryIds: [] });
    const saving = draft.send().then(
      () => "saved",
      () => "open",
    );
    await vi.advanceTimersByTimeAsync(200);
    return [await saving, confirm.mock.calls.length, sent.length];
  };
  backEnd[0]!.title = "theirs";
  // Others changed the title and the draft the description, so there is no conflict and no
  // question.
  expect(await save("a", "<p>Two</p>")).toEqual(["saved", 0, 1]);
  // Now both have changed the title. The answer is no, so the question count rises while nothing
  // more is sent.
  expect(await save("mine", "<p>Two</p>")).toEqual(["open", 1, 1]);
  expect([draft.task.title, cache().getCachedTask("a")!.task.title]).toEqual(["mine", "theirs"]);
  // Saying no is the person's own decision and must not be reported as an error.
  expect(error).not.toHaveBeenCalled();
  // The priority changes while the question is open. It can survive only if the task is read once
  // more after the yes.
  confirm.mockImplementationOnce(async () => {
    backEnd[0]!.priority = 3;
    return true;
  });
  expect(await save("mine", "<p>Two</p>")).toEqual(["saved", 2, 2]);
  expect(backEnd[0]).toMatchObject({ title: "mine", priority: 3 });
});

test("while a task is written in its row, it stays there, also once it is gone and can't be saved", async () => {
  await load();
  const draft = new TaskDraft("", cache().getCachedTask("b"));
  // Does what the row does while it saves: "b" has to stay in the cache although the next loading
  // lacks it.
  const letGo = cache().hold("b");
  backEnd = [task("c"), task("a")];
  await load();
  draft.change({ title: "Buy milk" });
  await expect(draft.send()).rejects.toThrow();
  expect(gone).toHaveBeenCalledOnce();
  // "b" even keeps its place between the others, and the draft keeps the title for another try.
  expect([draft.task.title, draft.hasChanges, openIds()]).toEqual(["Buy milk", true, "abc"]);
  letGo();
  await vi.advanceTimersByTimeAsync(0);
  // Once let go, the task leaves the list. Nothing was sent, as the task was found to be gone
  // before the update.
  expect([openIds(), sent]).toEqual(["ac", []]);
});

test("a task whose completion fails is back in the list, also behind an earlier change", async () => {
  await load();
  const a = cache().getCachedTask("a")!;
  const changes = inject(TaskChangesService);
  const works = [changes.updateTask(a, { priority: 1 }), changes.complete(a, {})];
  // The first update ended at 100 ms, and the completion behind it is halfway through.
  await vi.advanceTimersByTimeAsync(150);
  expect(openIds()).toBe("bc");
  // The back end looks at `refused` at the end of its wait, so this hits the completion and not
  // the change before it.
  refused = ["a"];
  await Promise.all([Promise.allSettled(works), vi.advanceTimersByTimeAsync(100)]);
  expect(openIds()).toBe("abc");
  // Just the completion is taken back; the priority that was saved before it stays.
  expect(a.task).toMatchObject({ state: "CREATED", priority: 1 });
});

// In both cases the due date has moved on by a week. What tells them apart is `lastCompleted`: if
// it is unchanged, nobody has completed the ticked date yet, and the completion is still sent.
test.each([
  { who: "nobody else", lastCompleted: "2026-03-02T08:00:00.000Z", sendings: 1 },
  { who: "a colleague", lastCompleted: "2026-03-09T08:00:00.000Z", sendings: 0 },
])(
  "of a task that repeats, the ticked date is completed once: $who has done it",
  async ({ lastCompleted, sendings }) => {
    backEnd = [task("a", { lastCompleted: "2026-03-02T08:00:00.000Z", dueDate: "2026-03-09" })];
    await load();
    const a = cache().getCachedTask("a")!;
    inject(CompletionQueueService).toggle(a);
    Object.assign(backEnd[0]!, { lastCompleted, dueDate: "2026-03-16" });
    await vi.advanceTimersByTimeAsync(3000);
    expect(sent).toHaveLength(sendings);
    // Nothing is sent after the colleague's completion, but the row has to show the next date,
    // open again.
    if (!sendings) expect(a.task).toMatchObject({ state: "CREATED", dueDate: "2026-03-16" });
  },
);

test("a list stays in order; what is gone leaves it, and what is new comes at its end", async () => {
  await load();
  const shown = cache().getCachedTask("c");
  backEnd = [task("d"), task("c", { title: "C" }), task("a")];
  await load();
  // The server answers in the order d, c, a. Known tasks keep their places, "b" goes, and "d" is
  // added at the end.
  expect(openIds()).toBe("acd");
  // The wrapper stays the same object and gets the new task, so whoever holds it sees the new
  // title.
  expect(cache().getCachedTask("c")).toBe(shown);
  expect(shown!.task.title).toBe("C");
  expect(cache().tooManyUncompletedTasksExist).toBe(false);
  // With 500 open tasks the cache reports that there are too many; three were not enough for that.
  backEnd = Array.from({ length: 500 }, (_, index) => task(`t${index}`));
  await load();
  expect(cache().tooManyUncompletedTasksExist).toBe(true);
});

test("a text that the editor writes anew is no change, and neither is another order of reminders", async () => {
  const times = (...minutes: number[]) => ({
    times: minutes.map((relativeMinutesBefore) => ({ relativeMinutesBefore })),
  });
  const stored = task("a", { description: "<p>One<br></p>", reminder: times(60, 0) });
  backEnd = [stored];
  await load();
  const draft = new TaskDraft("", cache().getCachedTask("a"));
  draft.begin({ optionalTitle: "a", content: "<p>One</p>", embeddedGalleryIds: [] });
  draft.change({ reminder: times(0, 60) });
  // The missing line break and the order 0, 60 instead of 60, 0 both mean the same as what is
  // stored.
  expect(draft.hasChanges).toBe(false);

  draft.write({ optionalTitle: "b", content: "<p>&nbsp;</p>", embeddedGalleryIds: [] });
  expect(draft.hasChanges).toBe(true);
  await Promise.all([draft.send(), vi.advanceTimersByTimeAsync(200)]);
  // The reminders go out in their stored order, not in the one given to the draft.
  expect(sent[0]!.body).toMatchObject({ title: "b", reminder: stored.reminder });
  // A paragraph with nothing but a space that does not break counts as empty, so no description is
  // sent.
  expect(sent[0]!.body.description).toBeUndefined();
});

test("a new task without a list, or for one that is gone, comes into the own one", async () => {
  const createTask = vi.fn(async (body: EditableTask) => ({ ...task("n"), ...body }) as Task);
  provide(TasksDataService, {
    createTask,
    loadTaskContainers: async () =>
      [{ id: "own", defaultContainer: true }, { id: "l1" }] as TaskContainer[],
  });
  // The containers have to be known first, or neither the own list nor a missing one could be
  // recognized.
  await inject(TaskContainersService).load();
  for (const containerId of [undefined, "l1", "gone"]) {
    await inject(TaskChangesService).createTask({ title: "Milk", containerId }, {});
  }
  // "l1" exists and is kept. No list, and one that is not among the containers, both lead to the
  // default container.
  expect(createTask.mock.calls.map(([body]) => body.containerId)).toEqual(["own", "l1", "own"]);
});

test("what was ticked when the page was closed is completed by the next one", async () => {
  await load();
  inject(CompletionQueueService).toggle(cache().getCachedTask("a")!);
  // Stops the first queue's countdown, as closing the page would, so that what is sent later must
  // come from the second queue.
  vi.clearAllTimers();
  const next = new CompletionQueueService();
  // The new queue knows the tick before it is started, so ticks outlive the queue in which they
  // were made.
  expect(next.isTicked(cache().getCachedTask("a")!)).toBe(true);
  next.start();
  await vi.advanceTimersByTimeAsync(2500);
  // The wait begins again with `start`, at zero on this clock, and the task goes out once.
  expect(sent).toEqual([
    { at: 2.3, id: "a", body: expect.objectContaining({ state: "COMPLETED" }) },
  ]);
});

test("an edited comment shows its new text, also where somebody else has commented meanwhile", async () => {
  const [first, second] = ["c1", "c2"].map(
    (id) => ({ id, comment: "old" }) as unknown as TaskComment,
  );
  const wrapper = cache().take(task("b", { comments: [first!] }));
  const [shown] = wrapper.task.comments!;
  provide(TasksDataService, {
    async updateTaskComment(_task, id) {
      // During the request the cache takes in a newer task with a copy of the first comment and
      // one more. The object in `shown` is no longer part of the task then.
      cache().take(task("b", { comments: [{ ...first! }, second!] }));
      return { id, comment: "new" } as unknown as TaskComment;
    },
  });
  await inject(TaskChangesService).updateTaskComment(wrapper, shown!, "new");
  // The new text has to be put in by the comment's id: writing it to the old object would not
  // show, and restoring the old list would lose the second comment.
  expect(wrapper.task.comments).toEqual([{ id: "c1", comment: "new" }, second]);
});
