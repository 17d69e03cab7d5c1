/*
 * Checks how the lines for new tasks in TasksController survive failed saves, a deleted list, the
 * end of a sign-in and a change of page. Fakes for the cache and the services are provided before
 * each test. The tests share isOnline and open, through which saving can be made to fail and
 * created tasks can be seen. The steps within a test build on each other.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { appEvents } from "@/base/events/app-events";
import { wait } from "@/base/utils/wait";
import { TaskDraft } from "@/common/tasks/editor/task-draft";
import { TaskRowController } from "@/common/tasks/entry/task-row.controller";
import { TaskChangesService } from "@/common/tasks/task-changes.service";
import { TaskContainersService } from "@/common/tasks/task-containers.service";
import { TaskTagsService } from "@/common/tasks/task-tags.service";
import type { TaskWrapper } from "@/common/tasks/task-wrapper";
import { TasksCacheService } from "@/common/tasks/tasks-cache.service";
import { Config } from "@/config";
import { provide } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import type { TaskDay } from "./day-list";
import { TasksController } from "./tasks.controller";

const DAY = { key: "all" } as TaskDay;

let isOnline: boolean;
let open: TaskWrapper[];

beforeEach(() => {
  [isOnline, open] = [true, []];
  // On phones write opens a dialog, and there would be no line to look at.
  vi.spyOn(Config, "isMobileOrTablet", "get").mockReturnValue(false);
  provide(TaskContainersService, { find: () => undefined });
  provide(TasksCacheService, {
    refreshTasks() {},
    getCachedUncompletedTasks: () => open,
    getCachedTask: (id) => open.find(({ task }) => task.id === id),
  });
  provide(TaskChangesService, {
    async createTask(task) {
      if (!isOnline) throw new Error("No line");
      // Ids count up from t0, since the length is read before the push.
      const wrapper = { task: { ...task, id: `t${open.length}` } } as TaskWrapper;
      open.push(wrapper);
      return wrapper;
    },
  });
});

const write = (draft: TaskDraft, optionalTitle: string) =>
  draft.write({ optionalTitle, content: "", embeddedGalleryIds: [] });
/**
 * A line without a title shows as a dash, so an untouched next line reads "– open".
 */
const titles = (vm: TasksController) =>
  vm.newTasks.map(({ draft, isOpen }) => `${draft.task.title ?? "–"} ${isOpen ? "open" : "away"}`);

test("a new task that could not be saved stands there again, beside the next one", async () => {
  isOnline = false;
  const vm = new TasksController("l1");
  vm.write(DAY);
  const [tyres] = vm.newTasks;
  write(tyres!.draft, "Tyres");
  // Not awaited yet: the line must be put away and the next one opened before the answer comes.
  const saving = vm.save(tyres!, DAY, true);
  expect(titles(vm)).toEqual(["Tyres away", "– open"]);
  await saving;
  expect(titles(vm)).toEqual(["Tyres open", "– open"]);

  isOnline = true;
  // Not saved by key this time, so no further line opens and the empty one stays.
  await vm.save(tyres!, DAY, false);
  expect([titles(vm), open.map(({ task }) => task.title)]).toEqual([["– open"], ["Tyres"]]);
});

test("whoever has gone on is not led home from a list that is gone", async () => {
  const replaceByHome = vi.fn();
  provide(NavigationService, { replaceByHome });
  provide(TaskTagsService, { load: async () => undefined });
  const load = async () => undefined;
  provide(TaskContainersService, { find: () => undefined, load });
  const vm = new TasksController("gone");
  // The calls add up over both rounds, so the round that expects none has to come first.
  for (const isVisited of [false, true]) {
    vm.beforeEnter();
    vm.isVisited = isVisited;
    // Lets the loading of the lists settle, after which goHomeWhereMissing decides.
    await wait(0);
    expect(replaceByHome).toHaveBeenCalledTimes(Number(isVisited));
    vm.beforeLeave();
  }
});

test("what was being written in a list that somebody deletes stands open in the own one", () => {
  const gone = { task: { id: "t1", title: "Oil", containerId: "l1" } } as TaskWrapper;
  provide(TaskContainersService, {
    find: () => undefined,
    getDefaultContainerId: () => "own",
    idForNewTask: () => "own",
  });
  const vm = new TasksController("l1");
  vm.write(DAY);
  write(vm.newTasks[0]!.draft, "Tyres");
  // This second line stays empty and must not turn up in the own list.
  vm.write(DAY);
  const row = new TaskRowController(() => gone);
  row.edit();
  write(row.draft!, "Oil and filter");
  appEvents.emit("task-containers:gone", { ids: ["l1"] });
  expect(titles(vm)).toEqual([]);
  const own = new TasksController("own");
  expect(titles(own)).toEqual(["Tyres open", "Oil and filter open"]);
  // The edit of an existing task has lost its wrapper: it now counts as a new task in the own
  // list.
  expect(
    own.newTasks.map(({ draft }) => [draft.wrapper, draft.hasChanges, draft.containerId]),
  ).toEqual(Array(2).fill([undefined, true, "own"]));
});

test("what was being written when a sign-in ended stands open again in its list", async () => {
  const vm = new TasksController("l1");
  vm.write(DAY);
  write(vm.newTasks[0]!.draft, "Tyres");
  appEvents.emit("user:signout");
  expect(titles(vm)).toEqual([]);
  const [other, next] = ["l2", "l1"].map((id) => new TasksController(id));
  // Left changes are opened on visited pages alone, and the watcher needs a moment to run, hence
  // the wait.
  for (const list of [other!, next!]) list.isVisited = true;
  await wait(0);
  expect([titles(other!), titles(next!)]).toEqual([[], ["Tyres open"]]);
});

test("another editor and another page take away empty lines only", () => {
  const vm = new TasksController("l1");
  vm.write(DAY);
  write(vm.newTasks[0]!.draft, "Tyres");
  vm.write(DAY);
  // Plays an editor opened elsewhere: the empty line gives way, the one with words stays.
  appEvents.emit("task:editor-opened", { draft: new TaskDraft("") });
  expect(titles(vm)).toEqual(["Tyres open"]);

  vm.end();
  // The lines are kept by list in the drafts service, so a new controller finds them.
  expect(titles(new TasksController("l1"))).toEqual(["Tyres open"]);
  expect(titles(new TasksController("l2"))).toEqual([]);
});
