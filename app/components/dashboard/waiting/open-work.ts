import { UserService } from "@/base/session/user.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { DocumentMetadata } from "@/common/documents/document";
import { DocumentCacheService } from "@/common/documents/document-cache.service";
import type { FormType } from "@/common/forms/form";
import { FormTemplatesService } from "@/common/forms/form-templates.service";
import { EventCacheService } from "@/common/group-events/event-cache.service";
import type { GroupEvent } from "@/common/group-events/group-event";
import { waitsForPerson } from "@/common/group-events/participation";
import { GroupCacheService } from "@/common/groups/group-cache.service";
import type { Task } from "@/common/tasks/task";
import type { TaskWrapper } from "@/common/tasks/task-wrapper";
import { TasksCacheService } from "@/common/tasks/tasks-cache.service";
import { derived, Live } from "@/live";
import { inject } from "@/registry";
import { today } from "@/ui/date/clock";
import { AssignedForms } from "./assigned-forms";
import { PersonalDocuments } from "./personal-documents";

/** What waits for the person in all parts of the app. */
export class OpenWork extends Live {
  private readonly me = inject(UserService).getUserId();
  readonly personalDocuments = new PersonalDocuments();

  private readonly allForms = (["form", "campaign", "survey"] satisfies FormType[]).map(
    (type) => new AssignedForms(type),
  );

  /** Whether all parts of the app have said what waits there: after a first sign-in that takes a while. */
  get isKnown(): boolean {
    return (
      inject(DocumentCacheService).isKnown &&
      inject(FormTemplatesService).areAssignedCounted &&
      inject(EventCacheService).isKnown &&
      inject(TasksCacheService).isKnown
    );
  }

  /** Of each type, where there are any. */
  get forms(): AssignedForms[] {
    return this.allForms.filter(({ count }) => count > 0);
  }

  /** Important files that the person has not opened. */
  readonly documents = derived((): readonly DocumentMetadata[] => [
    ...inject(DocumentCacheService).documentsToRead,
    ...this.personalDocuments.toRead,
  ]);

  /** Polls without the person's vote, and dates without an answer. */
  readonly events = derived((): GroupEvent[] => {
    const groups = inject(GroupCacheService);
    return inject(EventCacheService)
      .upcoming()
      .filter((event) => groups.getGroupWrapper(event.groupId) && waitsForPerson(event));
  });

  /** Overdue, or due today. What nobody was given is everybody's. */
  readonly tasks = derived((): TaskWrapper[] => {
    if (!inject(TenantConfigurationService).getTenantProperties().taskEnabled) return [];
    // Midnight belongs to the day before.
    const end = today().add(1, "day").startOf("day").valueOf();
    const dueTime = ({ task }: TaskWrapper) => Date.parse(task.dueDate!);
    return inject(TasksCacheService)
      .getCachedUncompletedTasks()
      .filter((wrapper) => dueTime(wrapper) <= end)
      .filter(({ task }) => this.isMine(task))
      .toSorted(
        (one, other) =>
          dueTime(one) - dueTime(other) || (one.task.priority ?? 9) - (other.task.priority ?? 9),
      );
  });

  /** Whoever has nothing but forms is still welcomed. */
  get isEmptyButForForms(): boolean {
    return this.documents.length + this.events.length + this.tasks.length === 0;
  }

  get isEmpty(): boolean {
    return this.isEmptyButForForms && this.forms.length === 0;
  }

  private isMine({ assigneeRestriction, assigned }: Task): boolean {
    const { userIds = [], userGroupIds = [] } = assigneeRestriction ?? {};
    if (userIds.length + userGroupIds.length === 0) return true;
    // Whom a user group reaches, only the back end knows.
    return userIds.includes(this.me!) || (userGroupIds.length > 0 && assigned !== false);
  }
}
