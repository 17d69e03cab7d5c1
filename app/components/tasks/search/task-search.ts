/*
 * Holds the criteria of a task search and applies them in two ways: findTasks filters tasks at
 * hand, toFilter shapes the same criteria into a request filter. Both trim the text first.
 */
import { plain } from "@/base/storage/stored-entry";
import { makeSearchable } from "@/base/utils/make-searchable";
import type { Priority, TaskFilter } from "@/common/tasks/task";
import type { TaskWrapper } from "@/common/tasks/task-wrapper";
import type { Restriction } from "@/common/users/restriction";

/** What somebody looks for among tasks. */
export interface TaskSearch {
  text: string;
  tagIds: string[];
  priority?: Priority;
  people: Restriction;
}

/**
 * A new object for each call, because TasksController writes into the search it holds.
 */
export const noSearch = (): TaskSearch => ({
  text: "",
  tagIds: [],
  people: { userIds: [], userGroupIds: [] },
});

/** Every word, tag and person that is looked for must be there. */
export function findTasks(tasks: TaskWrapper[], search: TaskSearch): TaskWrapper[] {
  const { text, tagIds, priority, people } = search;
  const words = makeSearchable(text.trim());
  // Nothing wanted lets a task pass, so an empty search filters nothing out by tags or people.
  // Wanted a and b against present a fails, and so does a task without tags once one is wanted.
  const holdsAll = (wanted: readonly string[], present: readonly string[] = []) =>
    wanted.every((id) => present.includes(id));
  return tasks.filter((wrapper) => {
    const { task, searchText } = plain(wrapper);
    const { userIds, userGroupIds } = task.assigneeRestriction ?? {};
    return (
      searchText.includes(words) &&
      (!priority || task.priority === priority) &&
      holdsAll(tagIds, task.tagIds) &&
      holdsAll(people.userIds, userIds) &&
      holdsAll(people.userGroupIds, userGroupIds)
    );
  });
}

/** The same for the back end. */
export function toFilter({ text, tagIds, priority, people }: TaskSearch): TaskFilter {
  return {
    contains: text.trim(),
    tagIds,
    priority,
    assignedUserIds: people.userIds,
    assignedUserGroupIds: people.userGroupIds,
  };
}
