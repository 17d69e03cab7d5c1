/*
 * Fills the demo at its start: it creates the shared lists, turns the rows of firstTasks into
 * tasks with comments, files and a history, and then adds as many plain tasks as world.wish.tasks
 * asks for. The lists come first because a task needs the id of its list. The rows hold days and
 * minutes relative to now, which become real times here.
 */
import { type Recurrence, WEEK_DAYS } from "../../app/common/recurrence/series";
import type { EditableTask } from "../../app/common/tasks/task";
import { documentsOf } from "../document/documents";
import { groupsOf } from "../group/groups";
import { messagesOf } from "../message/messages";
import { restrictionTo } from "../user/restrictions";
import type { DemoUser } from "../user/users";
import type { World } from "../world";
import { firstLists, type FirstTask, firstTasks } from "./first-tasks";
import type { Tasks } from "./tasks";

const MINUTE = 60_000;
const DAY = 1440 * MINUTE;
const CHAT = "Shipping Hamburg";

/** What stands in the lists of Corvane when the demo begins. */
export function addFirstTasks(tasks: Tasks, world: World): void {
  const people = world.usersOf("corvane");
  // Maps the English name to the id of the list, so a heading among the tasks has to spell that
  // name exactly.
  const lists = new Map(
    firstLists.map(({ names, description, members }, index) => {
      const list = {
        title: names,
        description: { en: description },
        memberRestriction: restrictionTo(world, members),
        position: index + 1,
      };
      return [names.en, tasks.addList(list, people[0]!).id];
    }),
  );

  for (const [index, first] of firstTasks.entries()) {
    const isShared = lists.has(first.list);
    const assignees = restrictionTo(world, first.assignees);
    // A heading that is no list names the person whose own task it is. In shared lists the rows 0,
    // 3, 6 and so on come from beatriz, the others from kwame.
    const author = isShared
      ? world.named(index % 3 ? "kwame" : "beatriz")
      : world.named(first.list);
    // The time of creation lies 3 to 11 days back: row 10 gives 3 + 10 % 9 = 4 days.
    const kept = tasks.create(
      {
        title: first.title,
        description: describe(first, author, world),
        containerId: lists.get(first.list),
        assigneeRestriction: first.assignees.length > 0 ? assignees : undefined,
        priority: first.priority,
        ...dates(first),
        tagIds: first.tags.map((tag) => tasks.tagNamed(tag, author).id),
      },
      author,
      "CREATED",
      Date.now() - (3 + (index % 9)) * DAY,
    );
    const { task } = kept;
    if (first.isWatched) for (const { id } of people) kept.watchedBy.add(id);
    // The path of the file contains the id of the task, so the task has to be created before.
    if (first.hasFile) task.attachmentIds = [addFile(task.id, author, world)];
    // Oldest first, so that comments are added in the order of their times, whatever the order of
    // the rows.
    for (const comment of first.comments.toSorted((a, b) => b.minutesAgo - a.minutesAgo)) {
      const time = Date.now() - comment.minutesAgo * MINUTE;
      tasks.comment(kept, `<p>${comment.text}</p>`, world.named(comment.author), time);
    }
    if (first.doneDaysAgo) {
      const time = Date.now() - first.doneDaysAgo * DAY;
      Object.assign(task, { state: "COMPLETED", lastCompleted: new Date(time).toISOString() });
      const change = { actions: ["CHANGED_STATE"], newState: "COMPLETED" };
      const [doer] = first.assignees;
      tasks.note(kept, doer ? world.named(doer) : author, change, time);
    }
  }
  addMore(tasks, world.wish.tasks, world.named("anna"));
}

/** To see the app with long lists. */
function addMore(tasks: Tasks, count: number, anna: DemoUser): void {
  for (let number = 1; number <= count; number++) {
    const dueDate = new Date();
    dueDate.setDate(dueDate.getDate() + (number % 90));
    dueDate.setHours(24, 0, 0, 0);
    // The remainders mix the cases. Task 15 has a text, priority 3, a tag and a date; task 16 has
    // none of these. Each fifth task needs anna to have at least one tag already.
    const task: EditableTask = {
      title: `Task ${number}`,
      description:
        number % 3 ? undefined : "<p>Ask <strong>twice</strong>, then write it down.</p>",
      priority: ([undefined, 1, 2, 3] as const)[number % 4],
      tagIds: number % 5 ? [] : [tasks.tagsOf(anna)[0]!.id],
      dueDate: number % 2 ? dueDate.toISOString() : undefined,
      assigneeRestriction: { userIds: [anna.id], userGroupIds: [] },
    };
    tasks.create(task, anna, "CREATED", Date.now() - DAY);
  }
}

/** Whole days are stored as the midnight after them. */
function dates({ dueIn, dueAt, repeats }: FirstTask): EditableTask {
  if (dueIn === undefined) return {};
  // A dueAt of 14:30 gives 14 and 30. Without one the defaults apply, and hour 24 rolls over to
  // the next midnight.
  const [hour = 24, minute = 0] = dueAt?.split(":").map(Number) ?? [];
  const due = new Date();
  due.setDate(due.getDate() + dueIn);
  due.setHours(hour, minute, 0, 0);
  // For a whole day, 900 minutes before that midnight is nine in the morning of the day itself.
  return {
    dueDate: due.toISOString(),
    reminder: { times: [{ relativeMinutesBefore: dueAt ? 0 : 900 }] },
    recurring: repeats && ruleFor(repeats, dueIn),
  };
}

function ruleFor(repeat: Recurrence["repeat"], dueIn: number): Recurrence {
  const day = new Date();
  day.setDate(day.getDate() + dueIn);
  // Sunday is 0 for getDay; the shift makes Monday 0 and Sunday 6 to pick from WEEK_DAYS.
  return repeat === "weekly"
    ? { repeat, weekDays: WEEK_DAYS[(day.getDay() + 6) % 7], interval: 1 }
    : { repeat, day: day.getDate(), interval: 1 };
}

function describe({ text, message, isFromForm }: FirstTask, author: DemoUser, world: World) {
  const own = text && (text.startsWith("<p>") ? text : `<p>${text}</p>`);
  // The plus binds before the ||, so two empty parts give undefined and not an empty description.
  return own + sourceOf(message, isFromForm, author, world) || undefined;
}

/** Tasks that were made from something else end with the way back to it. */
function sourceOf(
  message: number | undefined,
  isFromForm: boolean,
  { id, firstname }: DemoUser,
  world: World,
): string {
  if (isFromForm) {
    return `<p><em>Form <a href="form-id=f1">Enquiry</a> submitted by <a href="user-id=${id}">${firstname}</a></em></p>`;
  }
  const group = message && groupsOf(world).named(CHAT, []);
  // Messages count from 1, so message 9 is at index 8.
  const source = group && messagesOf(world).of(group.id)[message - 1];
  if (!source) return "";
  const writer = world.user(source.userId)!;
  return `<p><em>Message written by <a href="user-id=${writer.id}">${writer.firstname}</a> in group <a href="group-id=${group.id};message-id=${source.id}">${CHAT}</a></em></p>`;
}

function addFile(taskId: string, author: DemoUser, world: World): string {
  const documents = documentsOf(world);
  const group = groupsOf(world).named(CHAT, [])!;
  // Reuses the data of a file in the group's documents; if the group or the file is not found,
  // adding the tasks fails here.
  const { data } = documents.named(`group/${group.id}`, "Delivery note 20817.pdf")!;
  const file = { filename: "Delivery note 20817.pdf", data, details: {} };
  return documents.add(author, `task/${taskId}`, "task", file).record.galleryId;
}
