/*
 * Edits a sent message through a draft that holds its text and its two lists of file ids. Removals
 * act on the draft at once, and `save` puts in the final text before it hands over. What is sent
 * is then worked out from the draft and a message loaded at that moment, not from the one the
 * dialog was opened with. The dialog closes only when the service reports success.
 */
import { EditedRecord } from "@/base/records/edited-record";
import { without } from "@/base/utils/without";
import type { DocumentMetadata } from "@/common/documents/document";
import { DocumentActionSheetService } from "@/common/documents/document-action-sheet.service";
import { DocumentCacheService } from "@/common/documents/document-cache.service";
import type { ChatMessage } from "@/common/messages/message";
import { MessageChangesService } from "@/common/messages/message-changes.service";
import { hasText } from "@/common/rich-text/has-text";
import { inject } from "@/registry";
import { keepChanges } from "@/ui/forms/kept-changes";
import { laidOver } from "@/ui/forms/laid-over";
import { DialogController } from "@/ui/modal/dialog";

/** Changes the text of a message that everybody has already, and takes files out of it. */
export class EditMessageController extends DialogController<{
  groupId: string;
  message: ChatMessage;
}> {
  /**
   * Must stand above `edited` and `kept`: fields are set up in order, and both of those read it.
   */
  private readonly before = this.parameters.message;
  readonly groupId = this.parameters.groupId;
  readonly edited = new EditedRecord(textAndFilesOf(this.before));
  readonly kept = keepChanges(`message/${this.before.id}`, this.edited);

  get documents() {
    const cache = inject(DocumentCacheService);
    // An id that the cache doesn't know gives no entry here, but it stays in the draft and is
    // still saved.
    return this.edited.draft.documentIds.flatMap((id) => cache.getDocument(id) ?? []);
  }

  /** Whoever wants nothing to be left deletes the message. */
  get maySave(): boolean {
    const { text, documentIds, imageIds } = this.edited.draft;
    // One picture without text may be saved; no files and no text may not, even though that is a
    // change.
    return this.edited.hasChanges && (documentIds.length + imageIds.length > 0 || hasText(text));
  }

  override hasUnsavedChanges(): boolean {
    return this.edited.hasChanges;
  }

  remove(galleryId: string): void {
    const { draft } = this.edited;
    // The caller gives only an id and not its kind, so it is taken out of both lists.
    draft.documentIds = without(draft.documentIds, [galleryId]);
    draft.imageIds = without(draft.imageIds, [galleryId]);
  }

  /** Whoever has sent a file may do with it what an owner of the group may. */
  showMenu(document: DocumentMetadata, event: Event): void {
    const onDelete = () => this.remove(document.galleryId);
    const actions = { isOwner: true, onDelete };
    const sheets = inject(DocumentActionSheetService);
    sheets.showDocumentActionSheet(document, actions, event);
  }

  async save(text: string): Promise<void> {
    this.edited.draft.text = text;
    const isSaved = await inject(MessageChangesService).editMessage(
      this.groupId,
      this.before,
      async (load) => {
        // Runs only when the service calls it with `load`, and gives the draft's fields the names
        // that a message uses.
        const edited = await laidOver(this.edited, async () => textAndFilesOf(await load()));
        return {
          content: edited.text,
          documentEmbeddedGalleryIds: edited.documentIds,
          imageEmbeddedGalleryIds: edited.imageIds,
        };
      },
    );
    // Otherwise the dialog stays open with the draft in it.
    if (isSaved) this.closeModal();
  }
}

/**
 * Copies both lists, so that a change to the draft's arrays can't reach the message itself. A
 * missing list counts as empty.
 */
const textAndFilesOf = (message: ChatMessage) => ({
  text: message.content,
  documentIds: [...(message.documentEmbeddedGalleryIds ?? [])],
  imageIds: [...(message.imageEmbeddedGalleryIds ?? [])],
});
