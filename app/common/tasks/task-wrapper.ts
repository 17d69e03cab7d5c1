import { plain } from "@/base/storage/stored-entry";
import { makeSearchable } from "@/base/utils/make-searchable";
import { getTextWithoutHtmlTags } from "@/base/utils/plain-text";
import type { Task } from "./task";

/** One task as the app hands it out: row, list and dialog share this one object. */
export interface TaskWrapper {
  task: Task;
  /** What a search compares. */
  searchText: string;
}

/** Says anew what follows from the record. */
export function deriveTaskWrapper(wrapper: TaskWrapper): void {
  const { title, description = "" } = plain(wrapper.task);
  wrapper.searchText = makeSearchable(
    description ? `${title} ${getTextWithoutHtmlTags(description)}` : title,
  );
}
