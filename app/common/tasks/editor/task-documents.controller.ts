import { UserService } from "@/base/session/user.service";
import { AttachedDocuments } from "@/common/documents/attached-documents";
import { DocumentLookupService } from "@/common/documents/document-lookup.service";
import { inject } from "@/registry";
import { TaskChangesService } from "../task-changes.service";
import type { TaskWrapper } from "../task-wrapper";

/** The files of a task. Every change of them is saved at once. */
export class TaskDocumentsController extends AttachedDocuments {
  constructor(getWrapper: () => TaskWrapper) {
    const task = () => getWrapper().task;
    super({
      getIds: () => task().attachmentIds ?? [],
      load: (id) => inject(DocumentLookupService).findMetadataForTaskDocument(task().id, id),
      isOwner: () => task().createdBy === inject(UserService).getUserId(),
      getTarget: () => ({ refType: "refTypeTask", refId: task().id }),
      // Of a failure the person has been told.
      setIds: (attachmentIds) =>
        void inject(TaskChangesService)
          .updateTask(getWrapper(), { attachmentIds })
          .catch(() => undefined),
    });
  }
}
