/*
 * Keeps the tags of the company as live records and sends changes of them to the back end. `load`
 * runs one shared load that merges its answer into the records, while creating and updating put in
 * the single tag that was answered. The getters and `withIds` read from those same records.
 */
import { sortedByName } from "@/base/language/sort-names";
import { LiveRecords } from "@/base/records/live-records";
import { SharedLoad } from "@/base/records/shared-load";
import { createOnce } from "@/base/requests/create-once";
import { savedRecord } from "@/base/requests/saved-record";
import { afterSignOut } from "@/base/session/sign-out";
import { CacheService } from "@/common/cache/cache.service";
import { inject } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import type { Tag } from "./task";
import { TasksDataService } from "./tasks-data.service";

/** The words by which everybody in the company marks tasks. */
export class TaskTagsService {
  private readonly data = inject(TasksDataService);
  private readonly serverErrors = inject(ServerErrorService);
  private readonly tags = new LiveRecords<Tag>("taskTags");
  private readonly list = new SharedLoad(async () => {
    // Taken before the request and handed to `merge` with the answer, so that it stands for the
    // moment of asking and not for that of the answer.
    const asked = this.tags.ask();
    const tags = await this.serverErrors.logged(
      "TasksCacheService: Error loading tags",
      this.data.loadTags(),
    );
    return () => void this.tags.merge(tags, asked);
  });

  constructor() {
    // Records and load go together, both after a sign-out and when the cache service clears.
    const clear = () => {
      this.tags.clear();
      this.list.drop();
    };
    afterSignOut(clear);
    inject(CacheService).register({ name: "task-tags", turn: "documents", clear });
  }

  /** By their names. */
  get all(): Tag[] {
    return sortedByName(Object.values(this.tags.all), ({ value }) => value);
  }

  /** There are none to show, for they could not be loaded. */
  get hasFailed(): boolean {
    // The argument tells the load whether there are no tags at all to show.
    return this.list.state(Object.keys(this.tags.all).length === 0) === "loading_error";
  }

  /** In their order. One that somebody has deleted is left out. */
  withIds(ids: readonly string[] = []): Tag[] {
    // An unknown id becomes an empty array, which `flatMap` drops: of the ids a and b with only b
    // known, the tag of b remains.
    return ids.flatMap((id) => this.tags.all[id] ?? []);
  }

  load(): Promise<void> {
    return this.list.run();
  }

  async createTag(value: string): Promise<Tag> {
    const answer = createOnce<Tag>({
      place: "task-tags",
      wanted: { value },
      id: "id",
      known: Object.values(this.tags.all),
      load: () => this.data.loadTags(),
      create: () => savedRecord(this.data.createTag(value), "id"),
    });
    return this.tags.take(await this.told("creating tag", answer));
  }

  /** As it is now, for whoever is about to change it; nothing where it was deleted. */
  async loadPresent(tagId: string): Promise<Tag | undefined> {
    // Asks the back end and leaves the records as they are; the answer is only searched.
    const tags = await this.told("loading tags", this.data.loadTags());
    return tags.find(({ id }) => id === tagId);
  }

  async updateTag(tag: Tag): Promise<Tag> {
    return this.tags.take(await this.told("updating tag", this.data.updateTag(tag)));
  }

  async deleteTag(tagId: string): Promise<void> {
    await this.told("deleting tag", this.data.deleteTag(tagId));
    // Reached only when the request has succeeded, so a tag that could not be deleted stays.
    this.tags.remove(tagId);
  }

  private told<T>(doing: string, answer: Promise<T>): Promise<T> {
    return this.serverErrors.told(`TasksCacheService: Error ${doing}`, answer);
  }
}
