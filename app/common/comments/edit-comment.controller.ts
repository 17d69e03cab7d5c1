import { t } from "@/base/language/texts";
import { EditedRecord } from "@/base/records/edited-record";
import { without } from "@/base/utils/without";
import type { DocumentMetadata } from "@/common/documents/document";
import { inject } from "@/registry";
import { keepChanges } from "@/ui/forms/kept-changes";
import { laidOver } from "@/ui/forms/laid-over";
import { DialogController } from "@/ui/modal/dialog";
import { NotificationFactory } from "@/ui/notification/notification.factory";

export interface CommentToEdit {
  /** Tells it from all others. */
  id: string;
  /** Rich text. */
  text: string;
  /** The files that came with it. */
  galleryIds?: readonly string[];
  /** Those of them that are known by now. */
  documents?: readonly DocumentMetadata[];
  /** As it is by now; nothing where it was deleted. What rejects has told the person why, here and below. */
  load(): Promise<WrittenComment | undefined>;
  save(comment: WrittenComment): Promise<unknown>;
}

interface WrittenComment {
  text: string;
  galleryIds: string[];
}

/** Changes a comment that everybody has already, and takes files out of it. */
export class EditCommentController extends DialogController<CommentToEdit> {
  readonly edited = new EditedRecord<WrittenComment>({
    text: this.parameters.text,
    galleryIds: [...(this.parameters.galleryIds ?? [])],
  });
  readonly kept = keepChanges(`comment/${this.parameters.id}`, this.edited);

  get documents(): DocumentMetadata[] {
    const { documents = [] } = this.parameters;
    const { galleryIds } = this.edited.draft;
    return documents.filter(({ galleryId }) => galleryIds.includes(galleryId));
  }

  override hasUnsavedChanges(): boolean {
    return this.edited.hasChanges;
  }

  remove(galleryId: string): void {
    const { draft } = this.edited;
    draft.galleryIds = without(draft.galleryIds, [galleryId]);
  }

  async save(text: string): Promise<void> {
    this.edited.draft.text = text;
    const notifications = inject(NotificationFactory);
    notifications.showWithSpinner(t("common.notification.save_progress"));
    try {
      const changed = await laidOver(this.edited, () => this.parameters.load());
      await this.parameters.save(changed);
    } catch {
      return;
    }
    notifications.success(t("common.notification.save_success"));
    this.closeModal();
  }
}
