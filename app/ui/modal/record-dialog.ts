import type { Wording } from "@/base/language/markup";
import { t } from "@/base/language/texts";
import type { EditedRecord } from "@/base/records/edited-record";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { DialogController } from "./dialog";

/** A dialog in which one record is written, and that closes when it is saved or deleted. */
export abstract class RecordDialogController<P extends object, R> extends DialogController<P, R> {
  abstract readonly edited: EditedRecord<object>;
  protected readonly notifications = inject(NotificationFactory);
  isSaving = false;

  override hasUnsavedChanges(): boolean {
    return this.edited.hasChanges;
  }

  /** Says what is missing, and asks where something could be a mistake. */
  protected abstract mayBeSaved(): Promise<boolean>;

  /** Answers what the opener of the dialog gets. Of a failure, the person has been told. */
  protected abstract write(): Promise<R>;

  async save(): Promise<void> {
    this.edited.wasChecked = true;
    if (!(await this.mayBeSaved()) || this.isSaving) return;
    this.isSaving = true;
    const texts = [t("common.notification.save_progress"), t("common.notification.save_success")];
    await this.closeAfter(() => this.write(), ...texts);
    this.isSaving = false;
  }

  /** The result tells the opener that something has changed. */
  protected async deleteWith(
    title: string,
    body: Wording,
    remove: () => Promise<unknown>,
    result: R,
  ): Promise<void> {
    const yes = t("common.button.yes_delete");
    if (!(await inject(VlPopupService).confirmDelete(title, body, yes))) return;
    await this.closeAfter(() => remove().then(() => result));
  }

  /** After a failure the dialog stays open, and what was typed is still there. */
  protected async closeAfter(
    work: () => Promise<R | undefined>,
    doing?: string,
    done?: string,
  ): Promise<void> {
    // Nobody types meanwhile: it would be lost.
    this.notifications.showWithSpinner(doing);
    try {
      const result = await work();
      this.notifications.success(done);
      this.closeModal(result);
    } catch {
      this.notifications.hide();
    }
  }
}
