import { lookupFileInfo } from "@/common/files/file-info";
import type { DocumentUploadMeta } from "@/common/files/upload.service";
import { inject } from "@/registry";
import { Field } from "@/ui/forms/field";
import { DialogController } from "@/ui/modal/dialog";
import type { ReminderEntry } from "@/ui/reminders/reminder-entry";
import type { DocumentMetadata } from "../document";
import { DocumentCacheService } from "../document-cache.service";
import { flagsOf } from "../document-facts";
import { groupOf } from "../document-reference";

interface Parameters {
  /** A file that is there already: its details are changed. */
  documentMetaData?: DocumentMetadata;
  /** Proposed for a new file. */
  title?: string;
  furtherDocumentsWillBeUploadedAfterThisOne?: boolean;
  showImportantFlag?: boolean;
  hideCommentInputField?: boolean;
  optionalGroupName?: string;
}

interface DocumentUploadDetails extends DocumentUploadMeta {
  title: string;
}

const FIRST_REMINDER: ReminderEntry = { hours: 48 };

/** Asks what people should know of a file. */
export class DocumentUploadDetailsController extends DialogController<
  Parameters,
  DocumentUploadDetails
> {
  readonly isNew = !this.parameters.documentMetaData;
  readonly furtherFollow = this.parameters.furtherDocumentsWillBeUploadedAfterThisOne;
  readonly hasComment = !this.parameters.hideCommentInputField;
  readonly mayBeImportant = this.parameters.showImportantFlag;
  readonly groupName = this.parameters.optionalGroupName;

  title: Field;
  comment: Field;
  isImportant: boolean;
  isActive: boolean;
  dueDate?: string;
  reminders: ReminderEntry[];
  private before: string;

  constructor(parameters: Parameters, closeModal: (result?: DocumentUploadDetails) => void) {
    super(parameters, closeModal);
    const document = parameters.documentMetaData;
    const name = document && lookupFileInfo(document.filename).filenameWithoutExtension;
    this.title = new Field(name ?? parameters.title ?? "", {
      rules: { required: (title) => title.trim() !== "" },
    });
    const flags = document && flagsOf(document);
    this.comment = new Field(flags?.comment ?? "");
    this.isImportant = flags?.important ?? false;
    this.isActive = flags?.active ?? true;
    this.dueDate = flags?.dueDate;
    this.reminders = (flags?.reminders ?? []).map(({ hours }) => ({ hours: Number(hours) }));
    this.before = this.state();
  }

  override hasUnsavedChanges(): boolean {
    return this.before !== this.state();
  }

  /** The first date comes with a reminder. */
  updateSelectedDate(date?: string): void {
    if (!date) this.reminders = [];
    else if (!this.dueDate) this.reminders = [FIRST_REMINDER];
    this.dueDate = date;
  }

  done(): void {
    if (!this.title.check()) return;
    const details = {
      comment: this.comment.typed.trim() || undefined,
      important: this.isImportant || undefined,
      dueDate: this.isImportant ? this.dueDate : undefined,
      reminders: this.reminders.map(({ hours }) => ({ hours: String(hours) })),
    };
    const title = this.title.value.trim();
    if (this.isNew) this.closeModal({ title, ...details });
    else this.save(title, details);
  }

  private save(title: string, details: DocumentUploadMeta): void {
    const document = this.parameters.documentMetaData!;
    const { galleryId, filename } = document;
    const { extension } = lookupFileInfo(filename);
    const name = extension ? `${title}.${extension}` : title;
    inject(DocumentCacheService)
      .updateDocument(groupOf(document), galleryId, name, {
        ...details,
        comment: details.comment ?? "",
        important: this.isImportant,
        active: this.isActive,
      })
      // The person has been told.
      .catch(() => undefined);
    this.closeModal();
  }

  private state(): string {
    const { title, comment, isImportant, isActive, dueDate, reminders } = this;
    return JSON.stringify([title.typed, comment.typed, isImportant, isActive, dueDate, reminders]);
  }
}
