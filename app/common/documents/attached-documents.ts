import { watch } from "vue";
import { UserService } from "@/base/session/user.service";
import { chooseAttachments } from "@/common/files/choose-attachments";
import type { FileWish } from "@/common/files/file-chooser";
import { Controller } from "@/controller";
import { inject } from "@/registry";
import type { DocumentMetadata } from "./document";
import { DocumentActionSheetService } from "./document-action-sheet.service";
import type { UploadTarget } from "./document-reference";
import type { FileUpload } from "./upload/file-upload";
import { UploadDocumentService } from "./upload/upload-document.service";

/** What has the files. */
export interface DocumentHolder {
  /** In the order that people have given them. */
  getIds(): readonly string[];
  load(id: string): Promise<DocumentMetadata | undefined>;
  isOwner(): boolean;
  /** Where new files go, and what becomes of another list of them. Without it, people only look. */
  getTarget?(): UploadTarget;
  setIds?(ids: string[]): void;
}

/** The files of a task, an event or whatever else names its files by their ids. */
export class AttachedDocuments extends Controller {
  private known: Record<string, DocumentMetadata> = {};
  uploads: FileUpload[] = [];
  /** Of several files, the next is made ready when the first may have arrived. */
  private adding = 0;

  constructor(private readonly holder: DocumentHolder) {
    super();
    const load = (ids: readonly string[]) =>
      ids.filter((id) => !this.known[id]).forEach((id) => void this.load(id));
    this.untilEnd(watch(() => this.holder.getIds(), load, { immediate: true }));
  }

  get documents(): DocumentMetadata[] {
    return this.holder.getIds().flatMap((id) => this.known[id] ?? []);
  }

  get isUploading(): boolean {
    return this.adding > 0 || this.uploads.some((upload) => upload.isOnItsWay);
  }

  get isOwner(): boolean {
    return this.holder.isOwner();
  }

  async choose(wish?: FileWish): Promise<void> {
    await this.add(await chooseAttachments(wish));
  }

  /** Each file belongs to its holder as soon as it has arrived. */
  async add(files: File[]): Promise<void> {
    if (files.length === 0) return;
    this.adding++;
    try {
      await inject(UploadDocumentService).uploadDocuments(this.holder.getTarget!(), files, {
        showDetails: true,
        onProgress: (upload) => this.uploads.push(upload),
        onArrived: (document) => this.attach(document),
      });
    } finally {
      this.adding--;
    }
  }

  /** A file that could not be shown keeps belonging to its holder. */
  sort(ids: string[]): void {
    const others = this.holder.getIds().filter((id) => !ids.includes(id));
    this.holder.setIds?.([...ids, ...others]);
  }

  showMenu(document: DocumentMetadata, event?: Event): void {
    const { holder } = this;
    const remove = () => holder.setIds?.(holder.getIds().filter((id) => id !== document.galleryId));
    const actions = {
      isOwner: this.isOwner,
      isForPublicArea: !inject(UserService).signedIn(),
      onDelete: holder.setIds && remove,
    };
    const sheets = inject(DocumentActionSheetService);
    sheets.showDocumentActionSheet(document, actions, event);
  }

  reload({ galleryId }: DocumentMetadata): void {
    void this.load(galleryId);
  }

  private attach(document: DocumentMetadata): void {
    this.known[document.galleryId] = document;
    this.holder.setIds?.([...this.holder.getIds(), document.galleryId]);
  }

  private async load(id: string): Promise<void> {
    const found = await this.holder.load(id);
    if (found) this.known[id] = found;
  }
}
