/*
 * Drives the dialog for the settings of a form template. EditedFormSettings holds the draft; this
 * controller checks it and passes the finished template to closeModal, without sending anything
 * itself. Two things can keep it open: an address that is not valid in the mail flow, and lists
 * that do not suit the public area.
 */
import { t } from "@/base/language/texts";
import { VlEmailService } from "@/common/contact/vl-email.service";
import type { DesignedTemplate } from "@/common/forms/form";
import { inject } from "@/registry";
import { keepChanges } from "@/ui/forms/kept-changes";
import { DialogController } from "@/ui/modal/dialog";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { EditedFormSettings } from "./edited-form-settings";

/** How a template runs. It is saved with the rest of the template. */
export class FormTemplateSettingsController extends DialogController<
  { formTemplate: DesignedTemplate },
  DesignedTemplate
> {
  /**
   * Has to come first, as the next two fields read its draft while they are set up.
   */
  readonly settings = new EditedFormSettings(this.parameters.formTemplate);
  /**
   * The key goes by the id, and templates without one share the key that ends in "new".
   */
  readonly kept = keepChanges(
    `formTemplateSettings/${this.settings.draft.id ?? "new"}`,
    this.settings,
  );
  /** The latest come first. Only forms have them. */
  readonly audits =
    this.settings.draft.type === "form"
      ? (this.parameters.formTemplate.audits ?? []).toReversed()
      : [];

  override hasUnsavedChanges(): boolean {
    return this.settings.hasChanges;
  }

  async setPublic(isPublic: boolean): Promise<void> {
    const { config } = this.settings.draft;
    // Set before the check, since publicObstacle finds nothing while the public area is off. It is
    // taken back if something is in the way.
    config.activeInPublicArea = isPublic;
    if (!(await this.isFitForVisitors())) config.activeInPublicArea = false;
  }

  async done(): Promise<void> {
    this.settings.wasChecked = true;
    // At most one of the checks can fail: addresses matter only in the mail flow, and there
    // publicObstacle is undefined.
    if (!this.areAddressesFine || !(await this.isFitForVisitors())) return;
    this.closeModal(this.settings.finished);
  }

  private get areAddressesFine(): boolean {
    if (!this.settings.isByMail) return true;
    // Blank addresses count as well, so a field that complete or addList has put there must be
    // filled in or its list removed.
    const addresses = this.settings.listsOf("CONFIRM").flatMap((list) => list.restriction.emails);
    return addresses.every((address) => inject(VlEmailService).isValidEmailAddress(address));
  }

  private async isFitForVisitors(): Promise<boolean> {
    const { publicObstacle } = this.settings;
    if (!publicObstacle) return true;
    const isNobody = publicObstacle === "nobody";
    await inject(VlPopupService).alert(
      isNobody
        ? t("form-template-settings.popup.title.recipient_has_to_be_configured_in_public_area")
        : t(
            "form-template-settings.popup.title.only_one_recipient_may_be_configured_in_public_area",
          ),
      isNobody
        ? t("form-template-settings.popup.body.recipient_has_to_be_configured_in_public_area")
        : t(
            "form-template-settings.popup.body.only_one_recipient_may_be_configured_in_public_area",
          ),
      t("common.button.ok_got_it"),
    );
    return false;
  }
}
