/*
 * Runs the page of a task list: it picks the tasks to show, groups them by day, searches them and
 * manages the lines in which new tasks are written. Open tasks are read from the shared cache
 * through getters, while completed ones are loaded on request, so a change of view or search has
 * to call loadCompleted in the done view. The lines are held by TaskDraftsService under the list's
 * id, not by the controller. What beforeEnter subscribes to ends with beforeLeave; what the
 * constructor subscribes to is bound to the controller's own end.
 */
import dayjs from "dayjs";
import { watch } from "vue";
import { appEvents } from "@/base/events/app-events";
import { appRouter } from "@/base/router/app-router";
import { UserService } from "@/base/session/user.service";
import { storedEntry } from "@/base/storage/stored-entry";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { succeeds } from "@/base/utils/succeeds";
import { untilDrawn } from "@/base/utils/until-drawn";
import { toDueDate } from "@/common/tasks/due-date";
import { TaskDraft } from "@/common/tasks/editor/task-draft";
import { type NewTask, TaskDraftsService } from "@/common/tasks/editor/task-drafts.service";
import { standardReminder } from "@/common/tasks/options/reminders";
import type { EditableTask, Tag } from "@/common/tasks/task";
import { ALL_TASKS, TaskContainersService } from "@/common/tasks/task-containers.service";
import { TaskTagsService } from "@/common/tasks/task-tags.service";
import type { TaskWrapper } from "@/common/tasks/task-wrapper";
import { TasksCacheService } from "@/common/tasks/tasks-cache.service";
import { Config } from "@/config";
import { Controller } from "@/controller";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { today } from "@/ui/date/clock";
import { namesOfLeftChanges } from "@/ui/forms/left-changes";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { CompletedTasks } from "./completed-tasks";
import { allAtOnce, groupByDay, type TaskDay, YEAR } from "./day-list";
import { findTasks, noSearch, toFilter } from "./search/task-search";

/**
 * A view added here needs a branch in days as well, where whatever is not done, all or today is
 * grouped over a whole year.
 */
export const TASK_VIEWS = ["all", "today", "upcoming", "done"] as const;
export type TaskView = (typeof TASK_VIEWS)[number];

/** Of all lists, the view that the person has chosen last. */
const storedView = storedEntry<TaskView>("taskView");

const REFRESH_PERIOD = 30_000;

/** One list of tasks, or all open tasks together, in four views. */
export class TasksController extends Controller {
  private readonly cache = inject(TasksCacheService);
  private readonly containers = inject(TaskContainersService);
  private readonly drafts = inject(TaskDraftsService);

  readonly completed = new CompletedTasks();
  isSearching = false;
  search = noSearch();
  /**
   * What ends the subscriptions of the present visit; filled by beforeEnter, emptied by
   * beforeLeave.
   */
  private following: (() => void)[] = [];

  constructor(private readonly containerId: string) {
    super();
    // Until the page is visited, the watched source gives an empty list, so left lines open once
    // isVisited becomes true. The prefix keeps lines of other lists out.
    this.untilEnd(
      appEvents.on("task:editor-opened", ({ draft }) => this.closeOthers(draft)),
      // What somebody has written here before a sign-in or a page has ended.
      watch(
        () => (this.isVisited ? namesOfLeftChanges() : []),
        (names) =>
          names
            .filter((name) => name.startsWith(this.linesOfList))
            .forEach((name) => this.openLine(name)),
      ),
    );
  }

  override beforeEnter(): void {
    void this.askForNews();
    this.following = [
      inject(VlUpdateService).onInterval(() => this.followOthers(), REFRESH_PERIOD),
      appEvents.on("task-containers:gone", ({ ids }) => {
        if (ids.includes(this.containerId)) inject(NavigationService).replaceByHome();
      }),
      appEvents.on("task:tag-clicked", ({ tag }) => this.searchTag(tag)),
      appEvents.on("tasks:changed", () => {
        // Completed tasks do not come from the cache that days reads, so a change has to refresh
        // them here.
        if (this.view === "done") void this.completed.refresh();
      }),
    ];
    if (this.view === "done") this.loadCompleted();
    const { tagId } = appRouter.currentRoute.value.query;
    if (tagId) this.searchTag({ id: String(tagId) });
    void this.goHomeWhereMissing();
  }

  override beforeLeave(): void {
    // splice empties the array as it hands out its content, so leaving twice ends nothing twice.
    for (const end of this.following.splice(0)) end();
  }

  get newTasks(): readonly NewTask[] {
    return this.drafts.newTasksOf(this.containerId);
  }

  get view(): TaskView {
    return storedView.value ?? "all";
  }

  set view(view: TaskView) {
    storedView.value = view;
    if (view === "done") this.loadCompleted();
  }

  get isOfAll(): boolean {
    return this.containerId === ALL_TASKS;
  }

  get title(): string {
    return this.containers.nameOf(this.containerId) ?? "";
  }

  /** The person only sees their own tasks in it. */
  get isVisitor(): boolean {
    return Boolean(this.containers.find(this.containerId)?.taskContainer.visibleThroughTask);
  }

  /**
   * The default list cannot be edited, nor can one that is not known here, whatever the role.
   */
  get mayEditList(): boolean {
    const list = this.containers.find(this.containerId)?.taskContainer;
    return Boolean(list && !list.defaultContainer && inject(UserService).hasRoleAdmin());
  }

  get loadingState() {
    return this.cache.tasksLoadingState;
  }

  get hasTooMany(): boolean {
    return this.cache.tooManyUncompletedTasksExist;
  }

  get days(): TaskDay[] {
    const { view } = this;
    if (view === "done") return [];
    const tasks = findTasks(this.tasks, this.search);
    if (view === "all") return allAtOnce(tasks);
    // A single day leaves out what is due later; with 365, later tasks still get days of their
    // own.
    return groupByDay(tasks, view === "today" ? 1 : YEAR, today());
  }

  setSearching(isSearching: boolean): void {
    this.isSearching = isSearching;
    this.search = noSearch();
    if (isSearching) scrollTo({ top: 0, behavior: "smooth" });
    this.searched();
  }

  /** The open tasks follow by themselves. */
  searched(isTyping = false): void {
    // Once the text has been cleared, the search no longer counts as typing.
    if (this.view === "done") this.loadCompleted(isTyping && this.search.text !== "");
  }

  loadCompleted(isTyping = false): void {
    // The view of all tasks has no completed tasks of its own, so those of the default list are
    // asked for.
    const containerId = this.isOfAll ? this.containers.getDefaultContainerId() : this.containerId;
    void this.completed.load({ ...toFilter(this.search), containerId }, isTyping);
  }

  reload(): void {
    this.cache.refreshTasks();
    if (this.view === "done") this.loadCompleted();
  }

  /** Answers when it is over, well or not. */
  async refresh(): Promise<void> {
    // allSettled does not reject, so the completed tasks are loaded again even if one of the two
    // fails.
    await Promise.allSettled([this.containers.load(), this.cache.load()]);
    if (this.view === "done") this.loadCompleted();
  }

  /** In the place where it will stand, or on phones in a dialog. */
  write({ key, date }: TaskDay): void {
    if (Config.isMobileOrTablet) return this.openDialog(date && toDueDate(date));
    // The name carries the day, which openLine reads back from it, and the time tells lines of the
    // same day apart.
    this.openLine(`${this.linesOfList}${key}/${Date.now()}`);
  }

  openDialog(taskDueDate?: string): void {
    const containerId = this.ownContainerId;
    void inject(VlModalService).showEditTask({ containerId, taskDueDate });
  }

  /** The line is free at once. What could not be saved is there again. */
  async save(entry: NewTask, day: TaskDay, isByKey: boolean): Promise<void> {
    // Put away before write is called: the next line makes closeOthers run, and that passes over
    // lines that are not open.
    entry.isOpen = false;
    // A draft that already has a wrapper belongs to a task that is there, and no next line follows
    // it.
    if (isByKey && !entry.draft.wrapper) this.write(day);
    try {
      await entry.draft.send();
      this.drop(entry);
    } catch {
      entry.isOpen = true;
    }
  }

  drop(entry: NewTask): void {
    this.drafts.drop(entry);
  }

  editList(): void {
    const taskContainer = this.containers.find(this.containerId)?.taskContainer;
    void inject(VlModalService).showAddOrEditTaskContainer({ taskContainer });
  }

  /** Those of the list but for new ones that are still open below their day. */
  private get tasks(): TaskWrapper[] {
    // A task can exist while its line is still open, as its draft then has a wrapper. Without this
    // it would show twice.
    const written = this.newTasks.flatMap(({ draft }) => draft.wrapper?.task.id ?? []);
    return this.cache
      .getCachedUncompletedTasks()
      .filter(
        ({ task }) =>
          (this.isOfAll || task.containerId === this.containerId) && !written.includes(task.id),
      );
  }

  /** With what the names of their changes begin. */
  private get linesOfList(): string {
    return `new-task-line/${this.containerId}/`;
  }

  private openLine(name: string): void {
    // For the list l1, "new-task-line/l1/2026-03-05/123" loses its prefix and leaves
    // "2026-03-05/123", of which the first part is the day. The name is thus enough to open a left
    // line again with its due date.
    const day = name.slice(this.linesOfList.length).split("/")[0]!;
    const dueDate = day === "all" ? undefined : toDueDate(dayjs(day));
    const preset: EditableTask = {
      containerId: this.ownContainerId,
      dueDate,
      reminder: dueDate ? standardReminder(true) : undefined,
    };
    const draft = new TaskDraft(name, undefined, preset);
    // Told before the line is added, so empty lines elsewhere in the list are dropped first.
    appEvents.emit("task:editor-opened", { draft });
    this.drafts.add(this.containerId, { day, draft, isOpen: true });
  }

  /**
   * ALL_TASKS is no list that a task can be put in, so a new task written there names none.
   */
  private get ownContainerId(): string | undefined {
    return this.isOfAll ? undefined : this.containerId;
  }

  private closeOthers(opened: TaskDraft): void {
    for (const entry of this.newTasks) {
      const { draft, isOpen } = entry;
      // Three things spare a line: being put away while it is saved, holding words, or being the
      // one that was just opened.
      if (isOpen && !draft.hasChanges && draft.id !== opened.id) this.drop(entry);
    }
  }

  /** A list that is gone takes its tasks along: what is being written in them is to be brought out first. */
  private async followOthers(): Promise<void> {
    // A failed load of the lists is passed over, so the tasks are still followed.
    if (!this.isOfAll) await this.containers.load().catch(() => undefined);
    this.cache.followOthers();
  }

  /** What is stored is to be seen before anything is asked for. */
  private async askForNews(): Promise<void> {
    // With nothing loaded yet there is nothing to draw first, and the request goes out at once.
    if (this.loadingState === "tasks_loaded") await untilDrawn();
    this.cache.refreshTasks();
    inject(TaskTagsService)
      .load()
      .catch(() => undefined);
  }

  private searchTag({ id }: Pick<Tag, "id">): void {
    // This has to come before the tag is set, because it replaces the search with an empty one. It
    // also loads completed tasks without the tag, so searched is called again below.
    this.setSearching(true);
    this.search.tagIds = [id];
    this.searched();
  }

  private async goHomeWhereMissing(): Promise<void> {
    if (this.isOfAll || this.containers.find(this.containerId)) return;
    const isLoaded = await succeeds(this.containers.load());
    // A failed load proves nothing about the list, so the person stays. The list is looked up
    // again because the load may have brought it, and isVisited is checked after the wait because
    // the person may have left meanwhile.
    if (isLoaded && this.isVisited && !this.containers.find(this.containerId)) {
      inject(NavigationService).replaceByHome();
    }
  }
}
