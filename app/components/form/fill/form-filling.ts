import { watch } from "vue";
import { EditedRecord } from "@/base/records/edited-record";
import type { FormFieldConfig, FormInstance } from "@/common/forms/form";
import { waitsForMe } from "@/common/forms/form-history";
import { type FormSource, formsOfMembers } from "@/common/forms/form-source";
import { FormStepsService } from "@/common/forms/form-steps.service";
import { AnswerCheck } from "@/common/forms/questions/answer-check";
import {
  arrangeAnswer,
  isAnswered,
  isKnown,
  QUESTION_TYPES,
} from "@/common/forms/questions/question-types";
import { Controller } from "@/controller";
import { inject } from "@/registry";
import { SelfSaving } from "@/ui/forms/self-saving";
import { EditedLanguages } from "@/ui/language/edited-languages";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { LeftForms } from "./left-forms";

/** What becomes of the form, for the page or dialog that shows it. */
export interface FillingHost {
  source?: FormSource;
  /** It has gone on, or was rejected. A preview has gone to the person himself. */
  onSent(form: FormInstance, isPreview: boolean): void;
  onDeleted?(): void;
  /** It was sent from elsewhere, or its template is gone. */
  onGone(): void;
}

/** A form while somebody fills it in, works on it, or composes a campaign or survey with it. */
export class FormFilling extends Controller {
  readonly check = new AnswerCheck();
  readonly edited: EditedRecord<FormInstance>;
  /** Of campaigns and surveys that are being composed. */
  readonly languages?: EditedLanguages;
  readonly isForVisitors: boolean;
  isSending = false;
  /** Hands over what was typed last. The view of long texts does it. */
  takeTexts = () => {};
  /** Leads to what has to be mended. The questions do it. */
  showMistake = () => {};
  private readonly steps = inject(FormStepsService);
  private readonly source: FormSource;
  /** Visitors have nothing but what they send. */
  private readonly saving?: SelfSaving<FormInstance>;
  /** With what the back end has refused a form that is gone. Nothing more is sent then. */
  private refusal?: unknown;

  constructor(
    form: FormInstance,
    private host: FillingHost,
  ) {
    super();
    const source = host.source ?? formsOfMembers();
    this.isForVisitors = source.isForVisitors;
    this.source = { ...source, update: (changed) => this.update(source, changed) };
    this.edited = new EditedRecord({ ...form, items: form.items.map(arrangeAnswer) });
    if (form.config.multiple && form.flowState === "INIT") {
      this.languages = new EditedLanguages(() => {
        const { title, description, languagesDocumentEmbeddedGalleryIds, reminder } = this.form;
        const messages = reminder?.responseReminders?.map(({ message }) => message) ?? [];
        return [title, description, languagesDocumentEmbeddedGalleryIds, ...messages];
      });
    }
    if (!source.isForVisitors) {
      this.saving = new SelfSaving(this.edited, (changed) =>
        this.steps.updateForm(changed, this.source),
      );
      // Files may arrive when the person has left. They belong to the answer all the same.
      watch(
        () => this.check.isUploading,
        () => this.saving?.saveNow(),
      );
    }
  }

  /** Somebody comes back to what was left. */
  goOn(host: FillingHost): void {
    this.host = host;
    this.hasEnded = false;
    this.check.wasTried = false;
    this.saving?.begin();
  }

  override end(): void {
    super.end();
    this.takeTexts();
    this.saving?.end();
    inject(LeftForms).add(this);
  }

  /** At once, and with what was typed last. */
  save(): void {
    this.takeTexts();
    this.saving?.saveNow();
  }

  get isOpen(): boolean {
    return !this.hasEnded;
  }

  get form(): FormInstance {
    return this.edited.draft;
  }

  /** The person can send it on. Otherwise somebody else has it, or it is done. */
  get isInHand(): boolean {
    return this.form.flowState === "INIT" || waitsForMe(this.form);
  }

  get savingState(): "waiting" | "saved" | undefined {
    return this.saving?.state;
  }

  /** The back end has the last words and files. */
  get isSaved(): boolean {
    return this.savingState !== "waiting" && !this.check.isUploading;
  }

  /**
   * Those that whoever has the form may see, and this app knows. Who reads a campaign isn't told which files
   * it lacks.
   */
  get questions(): FormFieldConfig[] {
    const { items, flowState, type } = this.form;
    const isRead = type === "campaign" && flowState === "L1";
    const isLackingFiles = (question: FormFieldConfig) =>
      isRead && QUESTION_TYPES[question.type].hasFiles && !isAnswered(question);
    return items.filter(
      (question) =>
        isKnown(question) && question.readable.includes(flowState) && !isLackingFiles(question),
    );
  }

  /** Those that the person answers. */
  get asked(): FormFieldConfig[] {
    return this.questions.filter((question) => !this.isReadOnly(question));
  }

  isReadOnly({ writable }: FormFieldConfig): boolean {
    const { flowState, assignedToMe } = this.form;
    // Other clients may leave it out.
    const isClosed = Boolean(writable) && !writable.includes(flowState);
    return isClosed || (flowState !== "INIT" && !assignedToMe);
  }

  /** Files that are on their way would be missing in the answer. */
  get isBlocked(): boolean {
    return this.isSending || this.check.isUploading;
  }

  private get isWrong(): boolean {
    const isMissing = (question: FormFieldConfig) => question.required && !isAnswered(question);
    return (
      this.asked.some((question) => this.check.mistakes[question.id!] || isMissing(question)) ||
      Boolean(this.languages?.isNameMissing)
    );
  }

  /** Somebody has tried to send it, and something still has to be mended. */
  get isRefused(): boolean {
    return this.check.wasTried && this.isWrong;
  }

  /** Sends it, or completes it. */
  async send(): Promise<void> {
    this.takeTexts();
    this.check.wasTried = true;
    if (this.isWrong) return this.showMistake();
    if (this.languages && !(await this.languages.areComplete())) return;
    await this.hand(() => this.steps.doNextStepForForm(this.form, { source: this.source }));
  }

  /** Lets the person see what the others will get. */
  async sendPreview(): Promise<void> {
    this.takeTexts();
    const wish = { source: this.source, isPreview: true };
    await this.hand(() => this.steps.doNextStepForForm(this.form, wish), true);
  }

  async reject(): Promise<void> {
    await this.hand(() => this.steps.rejectForm(this.form));
  }

  async deletePreview(): Promise<void> {
    const remove = () => this.steps.deleteFormWithPopup(this.form.id);
    if (await this.saving?.send(remove)) this.host.onDeleted?.();
  }

  /** Once at a time. Nothing is saved any more as soon as it has gone. */
  private async hand(
    step: () => Promise<FormInstance | undefined>,
    isPreview = false,
  ): Promise<void> {
    if (this.isBlocked) return;
    this.isSending = true;
    try {
      const sent = await (this.saving ? this.saving.send(step) : step());
      if (!sent) return;
      inject(NotificationFactory).hide();
      this.host.onSent(sent, isPreview);
    } catch {
      // The person has been told.
    } finally {
      this.isSending = false;
    }
  }

  private async update(source: FormSource, form: FormInstance): Promise<FormInstance> {
    if (this.refusal) throw this.refusal;
    try {
      return await source.update(form);
    } catch (error) {
      if (inject(ServerErrorService).conflict(error)) {
        this.refusal = error;
        // Whoever sends it takes the spinner away first, and with it any other toast.
        setTimeout(() => this.host.onGone());
      }
      throw error;
    }
  }
}
