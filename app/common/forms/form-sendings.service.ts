/*
 * Shows, edits, closes, shares and deletes campaigns and surveys that were sent. Editing goes
 * through a dialog that calls back into save, which lays the edits over freshly loaded data and
 * sends the changed parts one after the other. The record handed in is touched only after the call
 * concerned has succeeded, so whoever holds it sees the new state, and a failure leaves that part
 * as it was.
 */
import { mdiContentCopy, mdiPrinterOutline, mdiTrashCanOutline } from "@quasar/extras/mdi-v7";
import { t } from "@/base/language/texts";
import type { EditedRecord } from "@/base/records/edited-record";
import { printPageOrModal } from "@/base/utils/print";
import { BASE_CONFIG, Config } from "@/config";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import type { SheetButton } from "@/ui/action-sheet/open-sheet";
import { VlActionSheetService } from "@/ui/action-sheet/vl-action-sheet.service";
import { laidOver } from "@/ui/forms/laid-over";
import { getWebBaseUrl } from "@/ui/links/app-links";
import { copyTextToClipboard } from "@/ui/notification/clipboard";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import type { FormInstance, FormReminder, FormSending, FormTemplate, SentTexts } from "./form";
import { FormDataService } from "./form-data.service";
import { FormStepsService } from "./form-steps.service";

const DELETE_KEYS = {
  campaign: "add-or-edit-form-template.form.label.delete-campaign-template",
  survey: "add-or-edit-form-template.form.label.delete-survey-template",
} as const;

/** What is done with a campaign or survey after it was sent. Its record changes in place. */
export class FormSendingsService {
  private readonly data = inject(FormDataService);
  private readonly modals = inject(VlModalService);
  private readonly notifications = inject(NotificationFactory);
  private readonly serverErrors = inject(ServerErrorService);

  /** How one form, campaign or survey has gone. */
  showDetails(template: FormTemplate, shown: FormInstance | FormSending): void {
    // Only a sending has a refId. The type could not tell the two apart, as a single form can
    // belong to a campaign or survey as well.
    if (!("refId" in shown)) void this.modals.showFormAnswerDetails({ template, form: shown });
    else if (shown.type === "campaign") {
      void this.modals.showCampaignAnswerDetails({ template, sending: shown });
    } else void this.modals.showSurveyAnswerDetails({ template, sending: shown });
  }

  editCampaignOrSurveyInstance(sending: FormSending): void {
    // For a preview, the delete button is labelled as such whatever the type; otherwise the type
    // picks the label.
    const { refId, type, title, description, reminder, preview } = sending;
    void this.modals.showEditTitleAndDescription({
      id: refId.id,
      type,
      title,
      description,
      reminder,
      deleteButtonTranslationKey: preview
        ? "form-view-questions.label.delete_preview"
        : DELETE_KEYS[type],
      // The dialog gets only fields of the sending. This closure keeps the record itself, so that
      // saving changes the one the caller holds.
      save: (edited) => this.save(sending, edited),
    });
  }

  async closeCampaignOrSurveyInstance(sending: FormSending, closed: boolean): Promise<void> {
    // The spinner gives way to the success message only once the call is through. If it fails,
    // both steps after it are skipped and the sending keeps its state.
    this.notifications.showWithSpinner();
    const answer = await this.told(
      "closing/opening campaign/survey",
      this.data.closeCampaignOrSurveyInstance(sending.refId.id, sending.type, closed),
    );
    // Taken from the answer and not from the argument, so the record follows the back end.
    sending.closed = answer.closed;
    this.notifications.success();
  }

  /** Resolves with whether the sending was deleted. */
  async showFormActionSheet(
    event: Event,
    template: FormTemplate,
    sending: FormSending,
  ): Promise<boolean> {
    const buttons = this.actionsFor(template, sending);
    const done = await inject(VlActionSheetService).show({ buttons }, event);
    // Deleting yields a promise, which is awaited here. Copying the link yields nothing, and that
    // becomes false.
    return Boolean(await done);
  }

  /** What the person can do with it, but for changing it. On phones, that may be nothing. */
  actionsFor(template: FormTemplate, sending: FormSending): SheetButton<Promise<boolean> | void>[] {
    // Each entry is a button or false, by permission or platform. The filter at the end drops the
    // false ones and keeps the order.
    const buttons: (SheetButton<Promise<boolean> | void> | false)[] = [
      sending.currentUserHasPermissionToExport && {
        text: t("form-view-answers.label.copy_link"),
        icon: mdiContentCopy,
        onTap: () => void copyTextToClipboard(linkTo(sending)),
      },
      Config.IsBuildTargetBrowser && {
        text: t("common.button.print"),
        icon: mdiPrinterOutline,
        onTap: () => printPageOrModal(),
      },
      template.currentUserHasPermissionToStartProcess && {
        text: t("common.button.delete"),
        icon: mdiTrashCanOutline,
        isNegative: true,
        onTap: () => inject(FormStepsService).deleteFormWithPopup(sending.refId.id),
      },
    ];
    return buttons.filter((button) => button !== false);
  }

  /** Others may have changed the texts in another language, or the deadline. What was saved before a failure stays. */
  private async save(sending: FormSending, edited: EditedRecord<SentTexts>): Promise<void> {
    // Loads all sendings of the template and picks this one by its id; the result is undefined
    // when it is no longer among them.
    const load = async () => {
      const sendings = await this.told(
        "loading form template multiple ids",
        this.data.loadFormTemplateMultipleIds(sending.templateId),
      );
      return sendings.find(({ refId }) => refId.id === sending.refId.id);
    };
    // Lays the edits over what was loaded. If the German title was changed elsewhere and the
    // English one here, the result holds both.
    const { title, description, reminder } = await laidOver(edited, load);
    const hasNewTexts = edited.hasChanged("title") || edited.hasChanged("description");
    // Texts are sent for surveys only. The call takes title and description together, so a change
    // to one sends the other along as it was loaded.
    if (sending.type === "survey" && hasNewTexts) {
      const answer = await this.told(
        "updating title/description for campaign/survey",
        this.data.updateTitleAndDescriptionForSurveyInstance(sending.refId.id, title, description),
      );
      Object.assign(sending, { title: answer.title, description: answer.description });
    }
    // Comes after the texts: if saving them fails, the reminder is not tried. An untouched
    // reminder makes no call.
    if (edited.hasChanged("reminder")) await this.saveReminder(sending, reminder);
  }

  private async saveReminder(sending: FormSending, reminder?: FormReminder): Promise<void> {
    const { refId, type } = sending;
    // A reminder is stored, and a missing one means that it was removed. The delete call is made
    // only if the record still has one, so clearing what is already empty sends nothing.
    if (reminder) {
      const answer = await this.told(
        "updating reminder for campaign/survey",
        this.data.updateReminderForCampaignOrSurveyInstance(refId.id, type, reminder),
      );
      sending.reminder = answer.reminder;
    } else if (sending.reminder) {
      await this.told(
        "deleting reminder for campaign/survey",
        this.data.deleteReminderForCampaignOrSurveyInstance(refId.id),
      );
      delete sending.reminder;
    }
  }

  /**
   * Gives the error service a label for what was being done and passes the answer through, so that
   * callers can await the result as if they had made the call directly.
   */
  private told<T>(doing: string, answer: Promise<T>): Promise<T> {
    return this.serverErrors.told(`FormCacheService: Error ${doing}`, answer);
  }
}

/** The page of the template opens the sending that the address names. */
function linkTo({ templateId, refId }: FormSending): string {
  // Without a tenant key in the settings, the parameter stays in the link with an empty value.
  const tenantKey = BASE_CONFIG.settings.serverTenantKey ?? "";
  const query = new URLSearchParams({ tenantKey, multipleRefId: refId.id }).toString();
  // The template id is part of the path and has to be encoded here, while URLSearchParams has
  // already encoded the query. Template t1, tenant k and sending s1 give
  // /instance/t1/list?tenantKey=k&multipleRefId=s1 after the base.
  return `${getWebBaseUrl()}/instance/${encodeURIComponent(templateId)}/list?${query}`;
}
