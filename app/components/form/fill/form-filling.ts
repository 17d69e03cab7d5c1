import { effectScope, watch } from "vue";
import { appEvents } from "@/base/events/app-events";
import { t } from "@/base/language/texts";
import { UserService } from "@/base/session/user.service";
import { oneWindowAtATime } from "@/base/storage/open-windows";
import { warnOnReloadPage } from "@/base/utils/leave-page";
import type { FormFieldConfig, FormInstance } from "@/common/forms/form";
import { waitsForMe } from "@/common/forms/form-history";
import { type FormSource, formsOfMembers } from "@/common/forms/form-source";
import { FormStepsService } from "@/common/forms/form-steps.service";
import { AnswerCheck } from "@/common/forms/questions/answer-check";
import { isAnswered, isKnown, QUESTION_TYPES } from "@/common/forms/questions/question-types";
import { sortQuestions } from "@/common/forms/questions/sort-questions";
import { NoticesService } from "@/common/notifications/notices.service";
import { Controller } from "@/controller";
import { inject } from "@/registry";
import { keepChanges } from "@/ui/forms/kept-changes";
import { mayReplaceTexts } from "@/ui/forms/laid-over";
import { SelfSaving } from "@/ui/forms/self-saving";
import { EditedLanguages } from "@/ui/language/edited-languages";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { LeftForms } from "./left-forms";
import { tellRefusal, whyRefused, wordsOf } from "./lost-words";
import { SharedForm } from "./shared-form";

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
  isSending = false;
  /** It has not gone on, as others have changed this meanwhile: questions, by their ids, and other texts. */
  changed: string[] = [];
  /** Hands over what was typed last. The view of long texts does it. */
  takeTexts = () => {};
  /** Leads to what has to be mended. The questions do it. */
  showMistake = () => {};
  private readonly steps = inject(FormStepsService);
  private readonly source: FormSource;
  private readonly name: string;
  /** Visitors have nothing but what they send. */
  private readonly saving?: SelfSaving;
  /** With what the back end has refused a form that is gone. Nothing more is sent then. */
  private refusal?: unknown;
  private hasGivenUp = false;
  /** It was sent or deleted, or the person knows that it takes no more answers. */
  private isDone = false;
  private readonly signInNumber = inject(UserService).signInNumber;
  /** The person is asked whose words count. */
  private deciding?: Promise<void>;

  constructor(
    form: FormInstance,
    private host: FillingHost,
  ) {
    super();
    const source = host.source ?? formsOfMembers();
    this.isForVisitors = source.isForVisitors;
    this.name = FORM + form.id;
    const save = () => this.edited.save((changed) => source.update(changed));
    this.source = {
      ...source,
      update: () => this.unlessGone(() => oneWindowAtATime(this.name, save)),
      process: (action) => this.unlessGone(() => source.process(action)),
    };
    this.edited = new SharedForm(form, () => this.loadPresent());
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

  /** The person can send it on. Otherwise somebody else has it, or it is done. */
  get isInHand(): boolean {
    return this.form.flowState === "INIT" || waitsForMe(this.form);
  }

  get savingState(): "waiting" | "saved" | undefined {
    return this.edited.isDisputed ? "waiting" : this.saving?.state;
  }

  /** The back end has not got all words and files yet. After the end of a sign-in, nobody goes on with them. */
  get isUnfinished(): boolean {
    if (this.isDone || this.signInNumber !== inject(UserService).signInNumber) return false;
    return this.isForVisitors || this.check.isUploading || this.edited.hasChanges;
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
    await this.hand(() => this.steps.rejectForm(this.form, this.source));
  }

  async deletePreview(): Promise<void> {
    const remove = () => this.steps.deleteFormWithPopup(this.form.id);
    this.isDone = Boolean(await this.saving?.send(remove));
    if (this.isDone) this.host.onDeleted?.();
  }

  /** Of words that somebody else has rewritten meanwhile. */
  askWhoseWordsCount(): Promise<void> {
    this.deciding ??= this.decide().finally(() => (this.deciding = undefined));
    return this.deciding;
  }

  private async decide(): Promise<void> {
    if (!this.edited.isDisputed || this.hasGivenUp) return;
    const isMine = await mayReplaceTexts();
    if (this.hasGivenUp || this.signInNumber !== inject(UserService).signInNumber) return;
    if (isMine) this.edited.insist();
    else this.giveIn();
    this.saving?.saveNow();
  }

  /** The others' words stay. His can be copied. */
  private giveIn(): void {
    const words = this.edited.giveIn();
    tellRefusal("refused", wordsOf(words, words.items));
  }

  private goNextStep(isPreview = false) {
    const mayGoOn = () => !this.hasNews();
    return this.steps.doNextStepForForm(this.form, { source: this.source, isPreview, mayGoOn });
  }

  /** Nobody hands on what he hasn't seen: it shows now, and he may press once more. */
  private async isSeen(): Promise<boolean> {
    const notifications = inject(NotificationFactory);
    // Nobody types meanwhile, or leaves the form.
    notifications.showWithSpinner();
    const news = this.edited.takeNews();
    await inject(ServerErrorService).told("FormFilling: Error loading a form", news);
    notifications.hide();
    if (!this.isInHand) await this.giveUp();
    await this.askWhoseWordsCount();
    return this.isInHand && !this.hasNews();
  }

  /** Whether others have changed what shows here. What, the person sees. */
  private hasNews(): boolean {
    const shown = new Set(this.questions.map(({ id }) => id));
    this.changed = this.edited.changedByOthers.filter(
      (name) => shown.has(name) || name.includes("/"),
    );
    return this.changed.length > 0;
  }

  /** Once at a time. Nothing is saved any more as soon as it has gone. */
  private async hand(
    step: () => Promise<FormInstance | undefined>,
    isPreview = false,
  ): Promise<void> {
    if (this.isBlocked) return;
    this.isSending = true;
    const stepOnceSeen = async () => ((await this.isSeen()) ? step() : undefined);
    try {
      const sent = await (this.saving ? this.saving.send(stepOnceSeen) : step());
      if (!sent) return;
      this.isDone = true;
      inject(NoticesService).endWarning(warning());
      inject(NotificationFactory).hide();
      this.host.onSent(sent, isPreview);
    } catch {
      // Of other failures, the person has been told.
      if (this.refusal) await this.giveUp();
    } finally {
      this.isSending = false;
    }
  }

  /** Until the back end has the last words, they are there again also after the next start, or sign-in. */
  private keep(): void {
    const scope = effectScope(true);
    scope.run(() => {
      const kept = keepChanges(this.name, this.edited);
      watch(
        () => this.hasEnded && !this.isUnfinished,
        (isOver) => {
          if (!isOver) return;
          if (this.isDone) kept.drop();
          scope.stop();
        },
      );
      watch(
        () => this.hasEnded && !this.deciding && this.edited.isDisputed,
        (isLeft) => isLeft && this.giveIn(),
      );
    });
  }

  private asWritten() {
    const { edited, steps, name } = this;
    return {
      name,
      get hasChanges() {
        return edited.canBeSaved;
      },
      save: async () => {
        await steps.updateForm(this.form, this.source);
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

  /** Nothing is sent any more once the back end has said that it takes it from nobody. */
  private async unlessGone<T>(ask: () => Promise<T>): Promise<T> {
    if (this.refusal) throw this.refusal;
    try {
      return await ask();
    } catch (error) {
      if (inject(ServerErrorService).conflict(error)) this.refusal = error;
      throw error;
    }
  }

  private async loadPresent(): Promise<FormInstance | undefined> {
    const { notFound, badRequest } = inject(ServerErrorService);
    try {
      const form = await this.source.load?.(this.form.id);
      return form && sortQuestions(form);
    } catch (error) {
      // What has become of it, saving it will tell.
      if (notFound(error) || badRequest(error)) return undefined;
      throw error;
    }
  }

  /** Says what has become of a form that takes no more answers, and what isn't in it of those written here. */
  private async giveUp(): Promise<void> {
    if (this.hasGivenUp) return;
    this.hasGivenUp = true;
    inject(NoticesService).endWarning(warning());
    const { edited, hasEnded } = this;
    const present = await edited.takeNews().catch(() => undefined);
    const reason = this.refusal || !this.isInHand ? whyRefused(present) : "refused";
    const isAllLost = reason === "closed" || reason === "gone";
    const words = wordsOf(
      this.languages && (isAllLost || edited.hasChanged("description")) ? this.form : {},
      isAllLost ? this.asked : this.form.items.filter((question) => edited.isUnsaved(question)),
    );
    if (!hasEnded) this.host.onGone();
    if (!hasEnded || words) tellRefusal(reason, words);
    // Lists still show it as it was. Of a refusal, they have heard.
    if (!this.refusal) appEvents.emit("form:processed");
    this.isDone = true;
  }
}

const warning = () => t("common.error.error_when_saving");
