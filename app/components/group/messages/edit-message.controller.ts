import type { DocumentMetadata } from "@/common/documents/document";
import { DocumentActionSheetService } from "@/common/documents/document-action-sheet.service";
import { DocumentCacheService } from "@/common/documents/document-cache.service";
import type { ChatMessage } from "@/common/messages/message";
import { MessageChangesService } from "@/common/messages/message-changes.service";
import { hasText } from "@/common/rich-text/has-text";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";

/** Changes the text of a message that everybody has already, and takes files out of it. */
export class EditMessageController extends DialogController<{
  groupId: string;
  message: ChatMessage;
}> {
  private readonly before = this.parameters.message;
  readonly groupId = this.parameters.groupId;
  text = this.before.content;
  documentIds = this.before.documentEmbeddedGalleryIds ?? [];
  imageIds = this.before.imageEmbeddedGalleryIds ?? [];

  get documents() {
    const cache = inject(DocumentCacheService);
    return this.documentIds.flatMap((id) => cache.getDocument(id) ?? []);
  }

  /** Whoever wants nothing to be left deletes the message. */
  get maySave(): boolean {
    const hasFiles = this.documentIds.length + this.imageIds.length > 0;
    return this.hasUnsavedChanges() && (hasFiles || hasText(this.text));
  }

  override hasUnsavedChanges(): boolean {
    const { documentEmbeddedGalleryIds = [], imageEmbeddedGalleryIds = [] } = this.before;
    return (
      this.text !== this.before.content ||
      this.documentIds.length < documentEmbeddedGalleryIds.length ||
      this.imageIds.length < imageEmbeddedGalleryIds.length
    );
  }

  remove(galleryId: string): void {
    this.documentIds = this.documentIds.filter((id) => id !== galleryId);
    this.imageIds = this.imageIds.filter((id) => id !== galleryId);
  }

  /** Whoever has sent a file may do with it what an owner of the group may. */
  showMenu(document: DocumentMetadata, event: Event): void {
    const onDelete = () => this.remove(document.galleryId);
    const actions = { isOwner: true, onDelete };
    const sheets = inject(DocumentActionSheetService);
    sheets.showDocumentActionSheet(document, actions, event);
  }

  async save(text: string): Promise<void> {
    const isSaved = await inject(MessageChangesService).editMessage(
      this.groupId,
      this.before,
      text,
      { documentEmbeddedGalleryIds: this.documentIds, imageEmbeddedGalleryIds: this.imageIds },
    );
    if (isSaved) this.closeModal();
  }
}
