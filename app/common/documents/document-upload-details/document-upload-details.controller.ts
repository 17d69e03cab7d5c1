/*
 * Runs the dialog for a file's title, comment and flags, before an upload or for a stored file.
 * What is typed lives in one edited record, filled from the document or from defaults. For a new
 * file, done just closes the dialog with the values; for a stored one it loads the present record,
 * lays the edits over it, sends the update and closes once that has succeeded. detailsOf and
 * toSend translate between stored record and draft.
 */
import { EditedRecord } from "@/base/records/edited-record";
import { savedRecord } from "@/base/requests/saved-record";
import { lookupFileInfo, nameUnder } from "@/common/files/file-info";
import type { DocumentUploadMeta } from "@/common/files/upload.service";
import { inject } from "@/registry";
import { keepChanges } from "@/ui/forms/kept-changes";
import { laidOver } from "@/ui/forms/laid-over";
import { DialogController } from "@/ui/modal/dialog";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import type { ReminderEntry } from "@/ui/reminders/reminder-entry";
import type { DocumentMetadata } from "../document";
import { DocumentCacheService } from "../document-cache.service";
import { DocumentDataService } from "../document-data.service";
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

/** What people write in the dialog. */
interface Details {
  title: string;
  comment: string;
  important: boolean;
  active: boolean;
  dueDate?: string;
  reminders: ReminderEntry[];
}

const FIRST_REMINDER: ReminderEntry = { hours: 48 };

/** Asks what people should know of a file. */
export class DocumentUploadDetailsController extends DialogController<
  Parameters,
  DocumentUploadDetails
> {
  private readonly cache = inject(DocumentCacheService);
  /**
   * Stands before the fields below because their initializers read it, in the order in which they
   * are written.
   */
  private readonly document = this.parameters.documentMetaData;

  readonly isNew = !this.document;
  readonly furtherFollow = this.parameters.furtherDocumentsWillBeUploadedAfterThisOne;
  readonly hasComment = !this.parameters.hideCommentInputField;
  readonly mayBeImportant = this.parameters.showImportantFlag;
  readonly groupName = this.parameters.optionalGroupName;
  readonly edited = new EditedRecord(
    this.document ? detailsOf(this.document) : newDetails(this.parameters.title),
  );
  /**
   * The file's id is part of the key, so changes to different files don't mix. A new file has no
   * id yet, and nothing is kept for it.
   */
  readonly kept = this.document && keepChanges(`document/${this.document.galleryId}`, this.edited);
  isSaving = false;

  get details(): Details {
    return this.edited.draft;
  }

  override hasUnsavedChanges(): boolean {
    return this.edited.hasChanges;
  }

  /** The first date comes with a reminder. */
  updateSelectedDate(date?: string): void {
    const { details } = this;
    // The reminders are set before the date, as the old date tells whether this is the first one:
    // moving a date leaves the reminders alone, clearing it empties them.
    if (!date) details.reminders = [];
    else if (!details.dueDate) details.reminders = [FIRST_REMINDER];
    details.dueDate = date;
  }

  async done(): Promise<void> {
    // A second call during a save does nothing, so one update is sent at a time.
    if (this.isSaving) return;
    if (this.document) return this.save(this.document);
    // A new file hands back no active flag, and an empty comment or an unset important flag
    // becomes undefined.
    const { title, comment, important, ...rest } = toSend(this.edited.takeCopy());
    const { dueDate, reminders } = rest;
    const flags = { comment: comment || undefined, important: important || undefined };
    this.closeModal({ title, ...flags, dueDate, reminders });
  }

  private async save(document: DocumentMetadata): Promise<void> {
    this.isSaving = true;
    try {
      // Loaded anew at each attempt, so fields that weren't edited come from the latest record and
      // not from the one the dialog was opened with.
      const present = await laidOver(this.edited, () => this.loadPresent(document));
      const { title, ...details } = toSend(present);
      // The title has no extension; the stored name supplies it, so "Q3 report" for report.pdf is
      // sent as "Q3 report.pdf".
      const name = nameUnder(title, lookupFileInfo(document.filename));
      await this.cache.updateDocument(groupOf(document), document.galleryId, name, details);
      this.closeModal();
    } catch {
      // The person has been told, and what was written is still there.
    } finally {
      this.isSaving = false;
    }
  }

  /** Somebody else may have changed it meanwhile. Without an answer, nothing is saved over that. */
  private async loadPresent(document: DocumentMetadata): Promise<Details | undefined> {
    const { type, galleryId } = document;
    const groupId = groupOf(document);
    const data = inject(DocumentDataService);
    const load = async () => {
      if (type === "event") {
        return savedRecord(data.findMetadataForEventDocument(groupId, galleryId), "galleryId");
      }
      const files = await data.findGroupGalleryMetadata(groupId);
      // A file in the trash counts as missing and gives undefined, just as an unknown id does.
      return files.find((file) => file.galleryId === galleryId && !file.markedAsTrash);
    };
    const present = await inject(ServerErrorService).told(
      "DocumentUploadDetailsController: Error loading a file to change",
      load(),
    );
    return present && detailsOf(present);
  }
}

const newDetails = (title = ""): Details => ({
  title,
  comment: "",
  important: false,
  active: true,
  reminders: [],
});

function detailsOf(document: DocumentMetadata): Details {
  // A file without flags counts as active and not important.
  const { comment = "", important = false, active = true, ...flags } = flagsOf(document);
  // Hours are text in the record and numbers in the draft: "24" becomes 24 here, and toSend makes
  // it "24" again.
  const reminders = (flags.reminders ?? []).map(({ hours }) => ({ hours: Number(hours) }));
  const title = lookupFileInfo(document.filename).filenameWithoutExtension;
  return { title, comment, important, active, dueDate: flags.dueDate, reminders };
}

/**
 * Cuts the blanks around both texts and drops the due date of a file that isn't important, even if
 * the draft holds one.
 */
function toSend({ title, comment, important, active, dueDate, reminders }: Details) {
  return {
    title: title.trim(),
    comment: comment.trim(),
    important,
    active,
    dueDate: important ? dueDate : undefined,
    reminders: reminders.map(({ hours }) => ({ hours: String(hours) })),
  };
}
