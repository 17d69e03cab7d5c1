/*
 * Holds one sending of a form template for a dialog and keeps its statistic current while the
 * dialog is open. If there is a statistic, the constructor sets off a first refresh and then one
 * per NEWS_PERIOD. refresh loads the sendings of the template, puts the new statistic into the
 * sending it was given and calls answered, a hook for subclasses, when the number of confirmations
 * has changed. What a person does in the dialog is passed on to services.
 */
import { t, type TextKey } from "@/base/language/texts";
import { VlUpdateService } from "@/base/update/vl-update.service";
import { untilIdle } from "@/base/utils/until-idle";
import { FormExportService } from "@/common/forms/exports/form-export.service";
import type { FormSending, FormTemplate } from "@/common/forms/form";
import { FormSendingsService } from "@/common/forms/form-sendings.service";
import { FormsService } from "@/common/forms/forms.service";
import { Config } from "@/config";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";
import { VlPopupService } from "@/ui/popup/vl-popup.service";

interface SendingDetails {
  template: FormTemplate;
  sending: FormSending;
}

/** While somebody looks, others answer. */
const NEWS_PERIOD = 10_000;

/** How a campaign or survey goes, for whoever may follow it; for all others, what it says. */
export class SendingDetailsController extends DialogController<SendingDetails, void> {
  /** As the list holds it, which shows what changes here. */
  readonly sending = this.parameters.sending;
  readonly template = this.parameters.template;
  private readonly sendings = inject(FormSendingsService);

  constructor(...dialog: ConstructorParameters<typeof DialogController<SendingDetails, void>>) {
    super(...dialog);
    // Without a statistic nothing is ever refreshed, which is why refresh may count on there being
    // an old one.
    if (!this.sending.statistic) return;
    // The list may be older than the dialog, which is drawn first.
    void untilIdle().then(() => this.refresh());
    this.untilEnd(inject(VlUpdateService).onInterval(() => void this.refresh(), NEWS_PERIOD));
  }

  get mayChange(): boolean {
    return this.template.currentUserHasPermissionToStartProcess;
  }

  get mayExport(): boolean {
    return Config.IsBuildTargetBrowser && this.sending.currentUserHasPermissionToExport;
  }

  get hasMenu(): boolean {
    return this.sendings.actionsFor(this.template, this.sending).length > 0;
  }

  edit(): void {
    this.sendings.editCampaignOrSurveyInstance(this.sending);
  }

  /** Of a failure, the person has been told. */
  setClosed(closed: boolean): void {
    this.sendings.closeCampaignOrSurveyInstance(this.sending, closed).catch(() => undefined);
  }

  async showMenu(event: Event): Promise<void> {
    // Only a truthy answer from the action sheet closes the dialog; otherwise it stays open.
    if (await this.sendings.showFormActionSheet(event, this.template, this.sending)) {
      this.closeModal();
    }
  }

  exportData(asPdf = false): void {
    const exports = inject(FormExportService);
    // The empty catch keeps a failed export from ending as an unhandled rejection.
    exports.generateExportFileCampaignOrSurvey(this.sending, asPdf).catch(() => undefined);
  }

  showPeople(userIds: string[], label: TextKey): void {
    // For an anonymous sending the ids are not passed on to the list of users; an alert says why
    // there is nothing to see.
    if (!this.sending.anonymous.L1) {
      return void inject(VlModalService).showUsers({ userIds, headerTranslationKey: label });
    }
    void inject(VlPopupService).alert(
      t("form-view-answers.label.statistic.popup.title.no_statistics_for_anonymous_answers"),
      t("form-view-answers.label.statistic.popup.body.no_statistics_for_anonymous_answers"),
      t("common.button.ok_got_it"),
    );
  }

  /** Where that fails, the next time is soon. */
  private async refresh(): Promise<void> {
    const { refId, templateId } = this.sending;
    // A failed request counts as an empty list: nothing is found in it, and the old statistic
    // stays.
    const all = await inject(FormsService)
      .loadFormTemplateMultipleIds(templateId)
      .catch(() => []);
    const present = all.find((one) => one.refId.id === refId.id);
    // Asked after the request, as the dialog may have ended while it ran.
    if (!present?.statistic || this.hasEnded) return;
    // Has to be read before the statistic is replaced, or the comparison below would set the new
    // list against itself. Going from 3 confirmations to 4 calls answered; a change that leaves
    // their number alone only updates the statistic.
    const { confirm } = this.sending.statistic!;
    this.sending.statistic = present.statistic;
    if (confirm.length !== present.statistic.confirm.length) this.answered();
  }

  /** Somebody has answered meanwhile. */
  protected answered(): void {}
}
