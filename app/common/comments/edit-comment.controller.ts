import { t } from "@/base/language/texts";
import type { DocumentMetadata } from "@/common/documents/document";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";
import { NotificationFactory } from "@/ui/notification/notification.factory";

export interface CommentToEdit {
  /** Rich text. */
  text: string;
  /** The files that came with it. */
  galleryIds?: readonly string[];
  /** Those of them that are known by now. */
  documents?: readonly DocumentMetadata[];
  /** What rejects has told the person why. */
  save(edited: EditedComment): Promise<unknown>;
}

interface EditedComment {
  newComment: string;
  newCommentEmbeddedGalleryIds: string[];
}

/** Changes a comment that everybody has already, and takes files out of it. */
export class EditCommentController extends DialogController<CommentToEdit> {
  text = this.parameters.text;
  private galleryIds = [...(this.parameters.galleryIds ?? [])];

  get documents(): DocumentMetadata[] {
    const { documents = [] } = this.parameters;
    return documents.filter(({ galleryId }) => this.galleryIds.includes(galleryId));
  }

  override hasUnsavedChanges(): boolean {
    const { text, galleryIds = [] } = this.parameters;
    return this.text !== text || this.galleryIds.length < galleryIds.length;
  }

  remove(galleryId: string): void {
    this.galleryIds = this.galleryIds.filter((id) => id !== galleryId);
  }

  async save(newComment: string): Promise<void> {
    const newCommentEmbeddedGalleryIds = [...this.galleryIds];
    const notifications = inject(NotificationFactory);
    notifications.showWithSpinner(t("common.notification.save_progress"));
    try {
      await this.parameters.save({ newComment, newCommentEmbeddedGalleryIds });
    } catch {
      return;
    }
    notifications.success(t("common.notification.save_success"));
    this.closeModal();
  }
}
