import { markRaw } from "vue";
import { LatestQuestion } from "@/base/requests/latest-question";
import { UserService } from "@/base/session/user.service";
import { wait } from "@/base/utils/wait";
import { FormPdfExportService } from "@/common/forms/exports/form-pdf-export.service";
import type { FormInstance } from "@/common/forms/form";
import { FormDataService } from "@/common/forms/form-data.service";
import { stepsOf } from "@/common/forms/form-history";
import { FormsService } from "@/common/forms/forms.service";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { type QuestionResult, toResults } from "./answer-results";
import { SendingDetailsController } from "./sending-details.controller";

/** What has come of a survey: all answers together, or one after the other. */
export class SurveyAnswerDetailsController extends SendingDetailsController {
  /** By the ids of the questions. */
  results?: Map<string, QuestionResult>;
  /** Of all who have answered, the latest first. */
  forms?: readonly FormInstance[];
  readonly formsQuestion = new LatestQuestion();
  readonly resultsQuestion = new LatestQuestion();
  private shown: "results" | "answers" = "results";
  private place = 0;

  constructor(...dialog: ConstructorParameters<typeof SendingDetailsController>) {
    super(...dialog);
    this.view = this.sending.statistic ? "results" : "answers";
  }

  get view(): "results" | "answers" {
    return this.shown;
  }

  /** What could not be loaded before is tried anew. */
  set view(view) {
    this.shown = view;
    if (view === "answers") {
      if (!this.forms && !this.formsQuestion.isOpen) void this.loadForms();
    } else if (!this.results && !this.resultsQuestion.isOpen) void this.loadResults();
  }

  get form(): FormInstance | undefined {
    return this.forms?.[this.place];
  }

  /** From 1. */
  get position(): number {
    return this.place + 1;
  }

  go(steps: 1 | -1): void {
    this.place += steps;
  }

  exportAnswer(): void {
    void inject(FormPdfExportService).generateFormPdf(this.form!);
  }

  protected override answered(): void {
    if (this.results) void this.loadResults(true);
    if (this.forms) void this.loadForms();
  }

  private async loadResults(isAgain = false): Promise<void> {
    const { templateId, refId, items } = this.sending;
    const data = await this.resultsQuestion.ask(() =>
      inject(FormDataService).loadMultipleExport(templateId, refId.id),
    );
    if (data) {
      // There may be thousands of answers: reading, counting and drawing them each take longer than a frame.
      await wait(0);
      const results = markRaw(toResults(data, items));
      await wait(0);
      this.results = results;
    } else if (this.resultsQuestion.hasFailed && !isAgain) {
      void inject(NotificationFactory).unexpectedError();
    }
  }

  /** Whoever is reading an answer goes on reading it. People without insight get their own. */
  private async loadForms(): Promise<void> {
    const { templateId, refId, statistic } = this.sending;
    const all = await this.formsQuestion.ask(() =>
      inject(FormsService).loadFormsWithMultipleId(templateId, refId.id),
    );
    if (!all) return;
    const timeOf = (form: FormInstance) => stepsOf(form).start?.at ?? "";
    const forms = all
      .filter(({ flowState }) => flowState === "CONFIRM")
      .sort((one, other) => timeOf(other).localeCompare(timeOf(one)));
    const me = inject(UserService).getUserId();
    const isMeant = (form: FormInstance) =>
      this.form ? form.id === this.form.id : !statistic && stepsOf(form).done?.userId === me;
    const place = forms.findIndex(isMeant);
    this.forms = markRaw(forms);
    this.place = Math.max(0, place);
  }
}
