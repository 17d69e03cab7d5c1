/*
 * Loads a form that was listed, hands it to a FormFilling and acts as its host: the filling
 * reports back when the form is sent or gone, and the dialog then closes and tells the outcome. A
 * form left with unfinished changes is taken up again instead of being loaded. The dialog may be
 * closed while loading is under way, so the end is handled both on closing and after the loading.
 */
import { appEvents } from "@/base/events/app-events";
import { t, type TextKey } from "@/base/language/texts";
import { appRouter } from "@/base/router/app-router";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { BadgeResetService } from "@/common/badges/badge-reset.service";
import { FormPdfExportService } from "@/common/forms/exports/form-pdf-export.service";
import type { FormInstance } from "@/common/forms/form";
import { waitsForMe } from "@/common/forms/form-history";
import { FormStepsService } from "@/common/forms/form-steps.service";
import { FormsService } from "@/common/forms/forms.service";
import { createTaskFromForm } from "@/common/tasks/create-task-from";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { type FillingHost, FormFilling } from "../fill/form-filling";
import { LeftForms } from "../fill/left-forms";

interface Parameters {
  /** As it was listed: others may have worked on it since. */
  form: FormInstance;
}

/** A form, campaign or survey that has reached the person, who answers it, works on it or reads it. */
export class InstanceAnswerController
  extends DialogController<Parameters, void>
  implements FillingHost
{
  filling?: FormFilling;
  hasFailed = false;
  readonly isTaskModuleEnabled = inject(TenantConfigurationService).getTenantProperties()
    .taskEnabled;
  private readonly notifications = inject(NotificationFactory);

  constructor(...dialog: ConstructorParameters<typeof DialogController<Parameters, void>>) {
    super(...dialog);
    const { templateId, id } = this.parameters.form;
    void inject(BadgeResetService).resetBadgeForm(templateId, id);
    // Looks up the filling at the end and not now, since it is set later, or not at all if loading
    // fails.
    this.untilEnd(() => this.filling?.end(), forgetLink);
    void this.load();
  }

  async load(): Promise<void> {
    this.hasFailed = false;
    const { id } = this.parameters.form;
    // Taken from the listed form, to be compared with the loaded one below.
    const wasWaiting = waitsForMe(this.parameters.form);
    const left = inject(LeftForms).find((form) => form.id === id);
    // The filling was made for a dialog that is closed by now; from here on, this one is its host.
    left?.goOn(this);
    try {
      // The left filling goes first, because a freshly loaded form would lack the words that
      // haven't arrived yet.
      this.filling = left ?? new FormFilling(await inject(FormsService).loadForm(id), this);
      // On closing, there was no filling yet to end, so one that arrives afterwards is ended here.
      if (this.hasEnded) this.filling.end();
      // The list showed it as waiting for this person, but it no longer does: somebody else was
      // first, or it was answered elsewhere. The event tells the rest of the app.
      if (wasWaiting && !waitsForMe(this.filling.form)) appEvents.emit("form:processed");
    } catch {
      // A failure leaves the dialog open, and load can be called again, which clears this first.
      this.hasFailed = true;
    }
  }

  onDeleted(): void {
    this.notifications.success(t("common.notification.delete_success"));
    this.closeModal();
  }

  onGone(): void {
    this.closeModal();
  }

  createTask(): void {
    void createTaskFromForm(this.filling!.form);
    this.closeModal();
  }

  exportAsPdf(): void {
    void inject(FormPdfExportService).generateFormPdf(this.filling!.form);
  }

  onSent({ flowState }: FormInstance): void {
    // Still in its first state, the form has not moved on, so the dialog stays open and says
    // nothing.
    if (flowState === "INIT") return;
    const { id, type } = this.parameters.form;
    const form = this.filling!.form;
    // Worked out before the dialog closes, since closing also ends the filling.
    const message = inject(FormStepsService).getStateMessage(flowState, form);
    this.closeModal();
    // In the state CONFIRM, the message carries a link that opens this form again by its id; in
    // others, it is plain text.
    if (flowState !== "CONFIRM") return this.notifications.successWithLongShowTime(message);
    const text = t(`form-template-settings.${type}.open_form_again` as TextKey);
    this.notifications.successWithLink(message, undefined, text, `#/external/form?formId=${id}`);
  }
}

/** The page of the template would open the same sending once more. */
function forgetLink(): void {
  // The other parts of the query stay, and replacing the route adds no step to go back to.
  const { multipleRefId, ...query } = appRouter.currentRoute.value.query;
  if (multipleRefId) void appRouter.replace({ query });
}
