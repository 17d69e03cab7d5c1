import type { DocumentMetadata } from "@/common/documents/document";
import { DialogController } from "@/ui/modal/dialog";

export interface CommentToEdit {
  /** Rich text. */
  text: string;
  /** The files that came with it. */
  galleryIds?: readonly string[];
  /** Those of them that are known by now. */
  documents?: readonly DocumentMetadata[];
}

interface Parameters extends CommentToEdit {
  /** What rejects has told the person why. */
  save(edited: EditedComment): Promise<unknown>;
}

export interface EditedComment {
  newComment: string;
  newCommentEmbeddedGalleryIds: string[];
}

/** Changes a comment that everybody has already, and takes files out of it. */
export class EditCommentController extends DialogController<Parameters, void> {
  isSaving = false;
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

  /** What could not be saved stays here. */
  async done(text: string): Promise<void> {
    const edited = { newComment: text, newCommentEmbeddedGalleryIds: [...this.galleryIds] };
    this.isSaving = true;
    try {
      await this.parameters.save(edited);
      this.closeModal();
    } catch {
      this.isSaving = false;
    }
  }
}
