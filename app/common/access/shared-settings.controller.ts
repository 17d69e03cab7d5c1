import { t, type TextKey, tMarkup } from "@/base/language/texts";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import type { SharedSettings, SharedThing } from "./shared-settings";

/** The settings of a calendar or a map. Answers whether it was saved or deleted. */
export abstract class SharedSettingsController<P extends object> extends DialogController<
  P,
  "saved" | "deleted"
> {
  abstract readonly settings: Pick<SharedSettings<SharedThing>, "hasChanges" | "mayBeSaved">;
  private readonly notifications = inject(NotificationFactory);
  isSaving = false;

  override hasUnsavedChanges(): boolean {
    return this.settings.hasChanges;
  }

  /** Closes when it is saved. What fails has been told, and what was typed is still here. */
  protected async saveWith(write: () => Promise<unknown>): Promise<void> {
    if (!(await this.settings.mayBeSaved())) return;
    this.isSaving = true;
    try {
      await write();
      this.notifications.success(t("common.notification.save_success"));
      this.closeModal("saved");
    } catch {
      // The dialog stays open.
    } finally {
      this.isSaving = false;
    }
  }

  protected async deleteWith(
    title: TextKey,
    body: TextKey,
    remove: () => Promise<unknown>,
  ): Promise<void> {
    const yes = t("common.button.yes_delete");
    if (!(await inject(VlPopupService).confirmDelete(t(title), tMarkup(body), yes))) return;
    this.notifications.showWithSpinner();
    try {
      await remove();
    } catch {
      return;
    }
    this.notifications.success();
    this.closeModal("deleted");
  }
}
