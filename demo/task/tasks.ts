/*
 * Keeps tasks, lists and tags in memory and decides who sees which of them. Each task and list is
 * stored with the key of its company, and lookups on behalf of a person compare that key before
 * membership or assignment counts. Creating, updating and commenting all end in note, which writes
 * the history and, for recent events, calls tell to raise badges. Stored objects are changed in
 * place, while recordFor and listFor make copies with the values that depend on who is asking.
 */
import { occurrencesBetween } from "../../app/common/recurrence/series";
import type {
  EditableTask,
  Tag,
  Task,
  TaskComment,
  TaskContainer,
  TaskHistoryEntry,
} from "../../app/common/tasks/task";
import type { StoredRestriction } from "../../app/common/users/restriction";
import { badgesOf } from "../badge/badges";
import { remove, setIn } from "../lists";
import { ofWorld } from "../of-world";
import { reaches } from "../user/people";
import type { DemoUser } from "../user/users";
import type { World } from "../world";
import { addFirstTasks } from "./add-first-tasks";
import { badgeOf, historyOf } from "./history";

export const tasksOf = ofWorld((world) => new Tasks(world));

/**
 * The watchers stand beside the task and not in it, so a record tells a person only whether they
 * watch it themselves.
 */
export interface KeptTask {
  tenantKey: string;
  task: Task;
  watchedBy: Set<string>;
}

interface KeptList {
  tenantKey: string;
  list: TaskContainer;
  /** Whose own it is. */
  ownerId?: string;
  /**
   * Ids of the people who marked the list; listFor turns them into a yes or no for one person.
   */
  favoriteOf: Set<string>;
}

/** What is older, everybody has seen. */
const NEW = 30 * 60_000;
const DAY = 86_400_000;
/**
 * With 366 days, the same date a year later is still within reach when a leap day lies between.
 */
const YEAR = 366 * DAY;

/** The tasks of all companies, in their lists. */
export class Tasks {
  readonly all: KeptTask[] = [];
  private readonly tags = new Map<string, Tag[]>();
  private readonly lists: KeptList[] = [];
  /**
   * Numbers lists, tasks, comments, history entries and tags alike. From 40, the first task of
   * somebody without a list takes l41 for the list, t42 for itself and h43 for its history entry.
   */
  private count = 0;

  constructor(private readonly world: World) {
    // The fields above are initialised before this body runs, so tasks can already be added here.
    addFirstTasks(this, world);
  }

  // Lists

  /** Everybody has one alone. Others show because the person is a member, or has a task in them. */
  listsFor(user: DemoUser): TaskContainer[] {
    // Creates the private list if there is none yet, and so has to come before the lists are read.
    this.ownListOf(user);
    const withTask = new Set(this.for(user).map(({ task }) => task.containerId));
    return this.lists
      .filter((kept) => this.isMemberOf(kept, user) || withTask.has(kept.list.id))
      .map((kept) => this.listFor(kept, user))
      .sort((a, b) => a.position - b.position);
  }

  allLists({ tenantKey }: DemoUser): TaskContainer[] {
    return this.lists.filter((kept) => kept.tenantKey === tenantKey).map(({ list }) => list);
  }

  ownListOf(user: DemoUser): TaskContainer {
    const own = this.lists.find(({ ownerId }) => ownerId === user.id);
    if (own) return own.list;
    const memberRestriction = { userIds: [user.id], userGroupIds: [] };
    const list = { title: { en: "Private" }, memberRestriction, defaultContainer: true };
    return this.addList({ ...list, position: 0 }, user, user.id);
  }

  addList(
    list: Omit<TaskContainer, "id">,
    { tenantKey }: DemoUser,
    ownerId?: string,
  ): TaskContainer {
    // The id comes after the spread, so that one brought along in a request body does not count.
    const added = { ...list, id: `l${++this.count}` };
    this.lists.push({ tenantKey, list: added, ownerId, favoriteOf: new Set() });
    return added;
  }

  changeList(id: string, user: DemoUser, changes: Partial<TaskContainer>): TaskContainer {
    const kept = this.keptList(id, user);
    Object.assign(kept.list, changes);
    return this.listFor(kept, user);
  }

  markList(id: string, user: DemoUser, favorite: boolean): TaskContainer {
    const kept = this.keptList(id, user);
    setIn(kept.favoriteOf, user.id, favorite);
    return this.listFor(kept, user);
  }

  deleteList(id: string, user: DemoUser): void {
    const kept = this.keptList(id, user);
    remove(this.lists, (one) => one === kept);
    // filter gives a new array, so deleting from this.all within the loop skips no task.
    for (const { task } of this.all.filter((kept) => kept.task.containerId === id)) {
      this.delete(task.id);
    }
  }

  // Tasks

  /** Of the person's lists, and those that the person is to do. */
  for(user: DemoUser): KeptTask[] {
    const own = new Set(
      this.lists.filter((kept) => this.isMemberOf(kept, user)).map(({ list }) => list.id),
    );
    return this.all.filter(
      ({ tenantKey, task }) =>
        tenantKey === user.tenantKey &&
        (own.has(task.containerId) || this.reaches(task.assigneeRestriction, user)),
    );
  }

  find(id: string, user: DemoUser): KeptTask | undefined {
    return this.for(user).find(({ task }) => task.id === id);
  }

  /**
   * The two computed values come after the spread and win over those in the task. They can be in
   * there, because clients send whole records back and update stores what it gets.
   */
  recordFor({ task, watchedBy }: KeptTask, user: DemoUser): Task {
    const assigned = this.reaches(task.assigneeRestriction, user);
    return { ...task, assigned, watched: watchedBy.has(user.id) };
  }

  /**
   * Title and state are defaults that wanted may replace; what follows the spread replaces wanted
   * in turn. That lets a whole copied task be passed in and still get its own id, dates and empty
   * history. A time in the past gives a task with a past.
   */
  create(wanted: EditableTask, user: DemoUser, action = "CREATED", time = Date.now()): KeptTask {
    const createdAt = new Date(time).toISOString();
    const task: Task = {
      title: "",
      state: "CREATED",
      ...wanted,
      containerId: wanted.containerId ?? this.ownListOf(user).id,
      id: `t${++this.count}`,
      comments: [],
      historyEntries: [],
      createdAt,
      createdBy: user.id,
      lastModifiedAt: createdAt,
      lastModifiedBy: user.id,
    };
    const kept = { tenantKey: user.tenantKey, task, watchedBy: new Set<string>() };
    // Has to happen before note, because tell looks for the task among the stored ones to find out
    // who sees it.
    this.all.push(kept);
    this.note(kept, user, { actions: [action] }, time);
    return kept;
  }

  /** Takes a whole task: what is missing in it is gone. One that repeats is open again at its next date. */
  update({ task, ...kept }: KeptTask, wanted: EditableTask, user: DemoUser): void {
    // A shallow copy is enough for the comparison, as the fields are removed and assigned anew,
    // not changed within. The task object itself has to stay the same one, since the store refers
    // to it and tell finds the watchers by identity.
    const before = { ...task };
    const { comments, historyEntries, createdAt, createdBy, id, lastCompleted } = task;
    for (const field of Object.keys(task)) delete task[field as never];
    const present = { id, comments, historyEntries, createdAt, createdBy, lastCompleted };
    const lastModifiedAt = new Date().toISOString();
    // The later arguments win: id, author, comments and history come from the stored task,
    // whatever the request says about them.
    Object.assign(task, wanted, present, { lastModifiedAt, lastModifiedBy: user.id });
    // Recorded before a repeating task is opened again, so the history and the badge say
    // COMPLETED. The reopening itself leaves no entry.
    const change = historyOf(before, task);
    if (change) this.note({ task, ...kept }, user, change);
    // Only the step into COMPLETED goes on from here. Saving a completed task once more neither
    // moves its lastCompleted nor its due date.
    if (task.state !== "COMPLETED" || before.state === "COMPLETED") return;
    task.lastCompleted = lastModifiedAt;
    const next = nextDueDate(task);
    if (next) Object.assign(task, { state: "CREATED", dueDate: next });
  }

  delete(id: string): void {
    remove(this.all, ({ task }) => task.id === id);
  }

  comment(kept: KeptTask, text: string, user: DemoUser, time = Date.now()): TaskComment {
    const createdAt = new Date(time).toISOString();
    const id = `k${++this.count}`;
    const comment = { id, text, createdBy: user.id, createdAt, lastModifiedAt: createdAt };
    kept.task.comments!.push(comment);
    this.note(kept, user, { actions: ["ADDED_COMMENT"], commentId: id }, time);
    return comment;
  }

  note(
    { task }: KeptTask,
    user: DemoUser,
    change: Partial<TaskHistoryEntry> & Pick<TaskHistoryEntry, "actions">,
    time = Date.now(),
  ): void {
    const createdAt = new Date(time).toISOString();
    const entry = { ...change, id: `h${++this.count}`, createdBy: user.id, createdAt };
    task.historyEntries!.push(entry);
    // Something dated 45 minutes back goes into the history but raises no badge.
    if (time > Date.now() - NEW) this.tell(task, user, entry);
  }

  tagsOf({ tenantKey }: DemoUser): Tag[] {
    const tags = this.tags.get(tenantKey) ?? [];
    // The array is stored even when new, because callers add to it and remove from it directly.
    this.tags.set(tenantKey, tags);
    return tags;
  }

  tagNamed(value: string, user: DemoUser): Tag {
    const tags = this.tagsOf(user);
    const known = tags.find((tag) => tag.value === value);
    if (known) return known;
    const tag = { id: `w${++this.count}`, value };
    tags.push(tag);
    return tag;
  }

  /** Those who are to do it, who have made it and who watch it. */
  private tell(task: Task, { id, tenantKey }: DemoUser, entry: TaskHistoryEntry): void {
    const type = badgeOf(entry);
    if (!type) return;
    const watchedBy = this.all.find((kept) => kept.task === task)?.watchedBy;
    // Having made or watched a task is not enough: whoever can no longer see it is left out first.
    const concerned = this.world
      .usersOf(tenantKey)
      .filter((user) => this.find(task.id, user))
      .filter(
        (user) =>
          user.id === task.createdBy ||
          watchedBy?.has(user.id) ||
          this.reaches(task.assigneeRestriction, user),
      );
    const place = { topType: "taskContainer", topId: task.containerId } as const;
    const news = { ...place, type, id: entry.id, parentId: task.id, parentType: "task" } as const;
    badgesOf(this.world).raise(
      news,
      id,
      concerned.map((user) => user.id),
    );
  }

  private keptList(id: string, { tenantKey }: DemoUser): KeptList {
    return this.lists.find((kept) => kept.list.id === id && kept.tenantKey === tenantKey)!;
  }

  private listFor(kept: KeptList, user: DemoUser): TaskContainer {
    const visibleThroughTask = !this.isMemberOf(kept, user);
    return { ...kept.list, visibleThroughTask, favorite: kept.favoriteOf.has(user.id) };
  }

  private isMemberOf({ tenantKey, list }: KeptList, user: DemoUser): boolean {
    return tenantKey === user.tenantKey && this.reaches(list.memberRestriction, user);
  }

  private reaches(restriction: StoredRestriction, user: DemoUser): boolean {
    return reaches(this.world, restriction ?? {}, user);
  }
}

function nextDueDate({ recurring, dueDate }: Task): string | undefined {
  // Without a next date the task simply stays completed.
  if (!recurring || !dueDate) return undefined;
  const due = new Date(dueDate);
  // A whole day is stored as the midnight after it.
  const shift = due.getHours() === 0 && due.getMinutes() === 0 ? DAY : 0;
  // For a whole day the series runs on the day itself. Due on the 10th at 00:00 means the 9th; a
  // weekly series continues on the 16th, and adding the shift again stores the 17th at 00:00.
  const start = new Date(due.getTime() - shift);
  // The extra millisecond keeps the current occurrence from being found again. Taking the later of
  // start and now skips dates missed meanwhile, and subtracting the shift from now lets a whole
  // day count until it is over.
  const from = new Date(Math.max(start.getTime(), Date.now() - shift) + 1);
  const item = { allDay: false, start, end: start, recurring };
  const zone = Intl.DateTimeFormat().resolvedOptions().timeZone;
  // No occurrence within the window leaves next undefined, and the function passes that on.
  const [next] = occurrencesBetween(item, from, new Date(from.getTime() + YEAR), zone);
  return next && new Date(Number(next.start) + shift).toISOString();
}
