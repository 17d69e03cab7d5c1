import { appEvents } from "@/base/events/app-events";
import { t, tMarkup } from "@/base/language/texts";
import { EditedRecord } from "@/base/records/edited-record";
import { plain } from "@/base/storage/stored-entry";
import type { FormReminder, FormSending, SentTexts } from "@/common/forms/form";
import { FormStepsService } from "@/common/forms/form-steps.service";
import { inject } from "@/registry";
import { keepChanges } from "@/ui/forms/kept-changes";
import { EditedLanguages } from "@/ui/language/edited-languages";
import { RecordDialogController } from "@/ui/modal/record-dialog";
import { VlPopupService } from "@/ui/popup/vl-popup.service";

interface Parameters extends SentTexts, Pick<FormSending, "type"> {
  /** Of the sending. */
  id: string;
  deleteButtonTranslationKey:
    | "form-view-questions.label.delete_preview"
    | "add-or-edit-form-template.form.label.delete-campaign-template"
    | "add-or-edit-form-template.form.label.delete-survey-template";
  /** Tells of its failures. */
  save(edited: EditedRecord<SentTexts>): Promise<void>;
}

/** The deadline of a campaign or survey that was sent; of a survey, also its words. */
export class EditTitleAndDescriptionController extends RecordDialogController<Parameters, void> {
  readonly type = this.parameters.type;
  readonly isSurvey = this.type === "survey";
  readonly deleteKey = this.parameters.deleteButtonTranslationKey;
  readonly edited = new EditedRecord<SentTexts>(textsOf(this.parameters));
  readonly kept = keepChanges(`sending/${this.parameters.id}`, this.edited);
  readonly languages = new EditedLanguages(() => {
    const { title, description, reminder } = this.edited.draft;
    return [title, description, ...(reminder?.responseReminders ?? []).map((one) => one.message)];
  });
  /** Hands over what was typed last. The view does it. */
  takeTexts = () => {};

  override hasUnsavedChanges(): boolean {
    this.takeTexts();
    return this.edited.hasChanges;
  }

  /** A text may come when its language is gone. */
  writeText(language: string, text: string): void {
    const { title, description } = this.edited.draft;
    if (language in title) description[language] = text;
  }

  protected override async mayBeSaved(): Promise<boolean> {
    this.takeTexts();
    // Campaigns keep the title that they were sent with.
    if (this.isSurvey && !(await this.languages.areComplete())) return false;
    const isSure = await inject(VlPopupService).confirm(
      t("common.notification.title.really_save_changes"),
      tMarkup("common.notification.body.really_save_changes"),
      t("common.button.yes_save_changes"),
    );
    return Boolean(isSure);
  }

  protected override write(): Promise<void> {
    return this.parameters.save(this.edited);
  }

  async delete(): Promise<void> {
    if (!(await inject(FormStepsService).deleteFormWithPopup(this.parameters.id))) return;
    this.closeModal();
    appEvents.emit("close-all-modals");
  }
}

/** The back end writes moments in another way than the app: the same one is no change. */
function textsOf({ title, description, reminder }: SentTexts): SentTexts {
  const limit = reminder?.responseDateTimeLimit;
  const inUtc = (moment: string) => new Date(moment.replace("+0000", "Z")).toISOString();
  const own: FormReminder | undefined = limit
    ? { ...plain(reminder), responseDateTimeLimit: inUtc(limit) }
    : reminder;
  return { title, description: description ?? {}, ...(own && { reminder: own }) };
}
