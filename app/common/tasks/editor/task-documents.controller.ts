import { watch } from "vue";
import { UserService } from "@/base/session/user.service";
import type { DocumentMetadata } from "@/common/documents/document";
import { DocumentActionSheetDownloadAndMoreService } from "@/common/documents/document-action-sheet.service";
import { DocumentLookupService } from "@/common/documents/document-lookup.service";
import type { FileUpload } from "@/common/documents/upload/file-upload";
import { UploadDocumentService } from "@/common/documents/upload/upload-document.service";
import { chooseFiles } from "@/common/files/choose-files";
import { Controller } from "@/controller";
import { inject } from "@/registry";
import { TaskChangesService } from "../task-changes.service";
import type { TaskWrapper } from "../task-wrapper";

/** The files of a task. Every change of them is saved at once. */
export class TaskDocumentsController extends Controller {
  private readonly lookup = inject(DocumentLookupService);
  private known: Record<string, DocumentMetadata> = {};
  uploads: FileUpload[] = [];

  constructor(private readonly getWrapper: () => TaskWrapper) {
    super();
    const load = () => this.ids.filter((id) => !this.known[id]).forEach((id) => void this.load(id));
    this.untilEnd(watch(() => this.ids, load, { immediate: true }));
  }

  /** In the order that people have given them. */
  get documents(): DocumentMetadata[] {
    return this.ids.flatMap((id) => this.known[id] ?? []);
  }

  async choose(): Promise<void> {
    await this.add(await chooseFiles({ multipleUpload: true }));
  }

  /** Each file belongs to the task as soon as it has arrived. */
  async add(files: File[]): Promise<void> {
    if (files.length === 0) return;
    const target = { refType: "refTypeTask", refId: this.task.id } as const;
    await inject(UploadDocumentService).uploadDocuments(target, files, {
      onProgress: (upload) => {
        this.uploads.push(upload);
        watch(
          () => upload.document,
          (document) => document && this.attach(document),
          { once: true },
        );
      },
    });
    this.uploads = this.uploads.filter(({ state }) => state === "waiting" || state === "running");
  }

  sort(ids: string[]): void {
    void this.save(ids);
  }

  showMenu(document: DocumentMetadata, event?: Event): void {
    const actions = {
      isOwner: this.task.createdBy === inject(UserService).getUserId(),
      onDelete: () => void this.save(this.ids.filter((id) => id !== document.galleryId)),
    };
    const sheets = inject(DocumentActionSheetDownloadAndMoreService);
    sheets.showDocumentActionSheet(document, actions, event);
  }

  reload({ galleryId }: DocumentMetadata): void {
    void this.load(galleryId);
  }

  private get task() {
    return this.getWrapper().task;
  }

  private get ids(): string[] {
    return this.task.attachmentIds ?? [];
  }

  private attach(document: DocumentMetadata): void {
    this.known[document.galleryId] = document;
    void this.save([...this.ids, document.galleryId]);
  }

  private async load(id: string): Promise<void> {
    const found = await this.lookup.findMetadataForTaskDocument(this.task.id, id);
    if (found) this.known[id] = found;
  }

  /** Of a failure the person has been told. */
  private async save(attachmentIds: string[]): Promise<void> {
    await inject(TaskChangesService)
      .updateTask(this.getWrapper(), { attachmentIds })
      .catch(() => undefined);
  }
}
