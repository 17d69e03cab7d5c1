import { UserService } from "@/base/session/user.service";
import { FormPdfExportService } from "@/common/forms/exports/form-pdf-export.service";
import type { FormInstance, FormTemplate } from "@/common/forms/form";
import { stepsOf } from "@/common/forms/form-history";
import { FormStepsService } from "@/common/forms/form-steps.service";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";

interface Parameters {
  template: FormTemplate;
  form: FormInstance;
}

/** A form that was sent, for whoever has nothing more to do with it than to read it. */
export class FormAnswerDetailsController extends DialogController<Parameters, void> {
  readonly form = this.parameters.form;

  /** Where people may send only so many, their forms are what counts them. */
  get mayDelete(): boolean {
    const { preview, createdByMe, config } = this.form;
    if (preview) return true;
    const { done, cancel } = stepsOf(this.form);
    const me = inject(UserService).getUserId();
    const isMine = createdByMe && done?.userId !== me && cancel?.userId !== me;
    return !isMine && !config.oncePerUser && !config.waitSecondsBeforeNextRunPerUser;
  }

  exportAsPdf(): void {
    void inject(FormPdfExportService).generateFormPdf(this.form);
  }

  /** Of a failure, the person has been told. */
  async delete(): Promise<void> {
    if (await inject(FormStepsService).deleteFormWithPopup(this.form.id)) this.closeModal();
  }
}
