import { effectScope, watch } from "vue";
import { appEvents } from "@/base/events/app-events";
import { t } from "@/base/language/texts";
import { UserService } from "@/base/session/user.service";
import { warnOnReloadPage } from "@/base/utils/leave-page";
import type { FormFieldConfig, FormInstance } from "@/common/forms/form";
import { type FormSource, formsOfMembers } from "@/common/forms/form-source";
import { FormStepsService } from "@/common/forms/form-steps.service";
import { AnswerCheck } from "@/common/forms/questions/answer-check";
import { isAnswered } from "@/common/forms/questions/question-types";
import { NoticesService } from "@/common/notifications/notices.service";
import { Controller } from "@/controller";
import { inject } from "@/registry";
import { keepChanges } from "@/ui/forms/kept-changes";
import { SelfSaving } from "@/ui/forms/self-saving";
import { EditedLanguages } from "@/ui/language/edited-languages";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { DisputedWords } from "./disputed-words";
import { FormHandover } from "./form-handover";
import { LeftForms } from "./left-forms";
import { tellRefusal, whyRefused, wordsOf } from "./lost-words";
import type { SharedForm } from "./shared-form";
import { isInHand, isReadOnly, shownQuestions } from "./shown-questions";
import { StoredForm } from "./stored-form";

/** The names under which the changes of forms are kept begin so. */
export const FORM = "form/";

/** What becomes of the form, for the page or dialog that shows it. */
export interface FillingHost {
  source?: FormSource;
  /** It has gone on, or was rejected. A preview has gone to the person himself. */
  onSent(form: FormInstance, isPreview: boolean): void;
  onDeleted?(): void;
  /** It takes no more answers. The person is told why. */
  onGone(): void;
}

/** A form while somebody fills it in, works on it, or composes a campaign or survey with it. */
export class FormFilling extends Controller {
  readonly check = new AnswerCheck();
  readonly edited: SharedForm;
  /** Of campaigns and surveys that are being composed. */
  readonly languages?: EditedLanguages;
  readonly isForVisitors: boolean;
  /** Hands over what was typed last. The view of long texts does it. */
  takeTexts = () => {};
  /** Leads to what has to be mended. The questions do it. */
  showMistake = () => {};
  private readonly steps = inject(FormStepsService);
  private readonly stored: StoredForm;
  private readonly saving?: SelfSaving;
  private readonly handover: FormHandover;
  private readonly disputed: DisputedWords;
  private hasGivenUp = false;
  /** It was sent or deleted, or the person knows that it takes no more answers. */
  private isDone = false;
  private readonly signInNumber = inject(UserService).signInNumber;

  constructor(
    form: FormInstance,
    private host: FillingHost,
  ) {
    super();
    const source = host.source ?? formsOfMembers();
    this.isForVisitors = source.isForVisitors;
    this.stored = new StoredForm(form, FORM + form.id, source);
    this.edited = this.stored.edited;
    this.disputed = new DisputedWords(
      this.edited,
      () => this.hasGivenUp || this.isOfFormerSignIn,
      () => this.saving?.saveNow(),
    );
    if (form.config.multiple && form.flowState === "INIT") {
      this.languages = new EditedLanguages(() => {
        const { title, description, languagesDocumentEmbeddedGalleryIds, reminder } = this.form;
        const messages = reminder?.responseReminders?.map(({ message }) => message) ?? [];
        return [title, description, languagesDocumentEmbeddedGalleryIds, ...messages];
      });
    }
    // Their words are only in this window, also when they have left the form.
    if (source.isForVisitors) {
      warnOnReloadPage(() => this.isUnfinished && this.edited.hasChanges);
    } else {
      this.keep();
      this.saving = new SelfSaving(this.asWritten());
      // Files may arrive when the person has left. They belong to the answer all the same.
      watch(
        () => this.check.isUploading,
        () => this.saving?.saveNow(),
      );
    }
    this.handover = new FormHandover(this, this.saving);
  }

  /** Somebody comes back to what was left. */
  goOn(host: FillingHost): void {
    this.host = host;
    this.hasEnded = false;
    this.check.wasTried = false;
    this.saving?.begin();
  }

  override end(): void {
    void this.askWhoseWordsCount();
    this.finish();
  }

  /** What is still to be saved arrives without anybody at the form. */
  finish(): void {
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

  get isInHand(): boolean {
    return isInHand(this.form);
  }

  get savingState(): "waiting" | "saved" | undefined {
    return this.edited.isDisputed ? "waiting" : this.saving?.state;
  }

  /** The back end has not got all words and files yet. After the end of a sign-in, nobody goes on with them. */
  get isUnfinished(): boolean {
    if (this.isDone || this.isOfFormerSignIn) return false;
    return this.isForVisitors || this.check.isUploading || this.edited.hasChanges;
  }

  get questions(): FormFieldConfig[] {
    return shownQuestions(this.form);
  }

  /** The back end has said that it takes the form from nobody any more. */
  get isRefusedForGood(): boolean {
    return Boolean(this.stored.refusal);
  }

  private get isOfFormerSignIn(): boolean {
    return this.signInNumber !== inject(UserService).signInNumber;
  }

  /** Those that the person answers. */
  get asked(): FormFieldConfig[] {
    return this.questions.filter((question) => !this.isReadOnly(question));
  }

  isReadOnly(question: FormFieldConfig): boolean {
    return isReadOnly(this.form, question);
  }

  get isSending(): boolean {
    return this.handover.isRunning;
  }

  /** What others have changed since the person has seen it: questions, by their ids, and other texts. */
  get changed(): string[] {
    return this.handover.changed;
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

  /** It has not gone on, and the person reads why. */
  get isHeldUp(): boolean {
    return this.isRefused || this.changed.length > 0;
  }

  /** Sends it, or completes it. */
  async send(): Promise<void> {
    this.takeTexts();
    this.check.wasTried = true;
    if (this.isWrong) return this.showMistake();
    if (this.languages && !(await this.languages.areComplete())) return;
    await this.hand(() => this.goNextStep());
  }

  /** Lets the person see what the others will get. */
  async sendPreview(): Promise<void> {
    this.takeTexts();
    await this.hand(() => this.goNextStep(true), true);
  }

  async reject(): Promise<void> {
    await this.hand(() => this.steps.rejectForm(this.form, this.stored.source));
  }

  async deletePreview(): Promise<void> {
    const remove = () => this.steps.deleteFormWithPopup(this.form.id);
    this.isDone = Boolean(await this.saving?.send(remove));
    if (this.isDone) this.host.onDeleted?.();
  }

  /** Of words that somebody else has rewritten meanwhile. */
  askWhoseWordsCount(): Promise<void> {
    return this.disputed.settle();
  }

  private goNextStep(isPreview = false) {
    const mayGoOn = () => !this.handover.hasNews();
    const { source } = this.stored;
    return this.steps.doNextStepForForm(this.form, { source, isPreview, mayGoOn });
  }

  private async hand(
    step: () => Promise<FormInstance | undefined>,
    isPreview = false,
  ): Promise<void> {
    if (this.isBlocked) return;
    await this.handover.hand(step, (sent) => {
      this.isDone = true;
      inject(NoticesService).endWarning(warning());
      inject(NotificationFactory).hide();
      this.host.onSent(sent, isPreview);
    });
  }

  /** Until the back end has the last words, they are there again also after the next start, or sign-in. */
  private keep(): void {
    const scope = effectScope(true);
    scope.run(() => {
      const kept = keepChanges(this.stored.name, this.edited);
      watch(
        () => this.hasEnded && !this.isUnfinished,
        (isOver) => {
          if (!isOver) return;
          if (this.isDone) kept.drop();
          scope.stop();
        },
      );
      watch(
        () => this.hasEnded && this.disputed.isLeftOpen,
        (isLeft) => isLeft && this.disputed.giveIn(),
      );
    });
  }

  private asWritten() {
    const { edited, steps, stored } = this;
    return {
      name: stored.name,
      get hasChanges() {
        return edited.canBeSaved;
      },
      save: async () => {
        await steps.updateForm(this.form, stored.source);
        inject(NoticesService).endWarning(warning());
      },
      check: async (isOfOtherWindow: boolean) => {
        await edited.takeNews(isOfOtherWindow);
        if (!this.isInHand) await this.giveUp();
      },
      onFailure: () => inject(NoticesService).warn(warning()),
      onLost: () => void this.giveUp(),
    };
  }

  /** Says what has become of a form that takes no more answers, and what isn't in it of those written here. */
  async giveUp(): Promise<void> {
    if (this.hasGivenUp) return;
    this.hasGivenUp = true;
    inject(NoticesService).endWarning(warning());
    const { edited, hasEnded } = this;
    const { refusal } = this.stored;
    const present = await edited.takeNews().catch(() => undefined);
    const reason = refusal || !this.isInHand ? whyRefused(present) : "refused";
    const isAllLost = reason === "closed" || reason === "gone";
    const words = wordsOf(
      this.languages && (isAllLost || edited.hasChanged("description")) ? this.form : {},
      isAllLost ? this.asked : this.form.items.filter((question) => edited.isUnsaved(question)),
    );
    if (!hasEnded) this.host.onGone();
    if (!hasEnded || words) tellRefusal(reason, words);
    // Lists still show it as it was. Of a refusal, they have heard.
    if (!refusal) appEvents.emit("form:processed");
    this.isDone = true;
  }
}

const warning = () => t("common.error.error_when_saving");
