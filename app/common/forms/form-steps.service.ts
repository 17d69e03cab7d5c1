import { appEvents } from "@/base/events/app-events";
import { t, type TextKey } from "@/base/language/texts";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { UserService } from "@/base/session/user.service";
import { plain } from "@/base/storage/stored-entry";
import { isEqual } from "@/base/utils/is-equal";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import type {
  FlowState,
  FlowType,
  FormActionRequest,
  FormContent,
  FormInstance,
  FormRecipient,
  FormRecipients,
  FormTemplate,
  NewForm,
} from "./form";
import { FormDataService } from "./form-data.service";
import { type FormSource, formsOfMembers } from "./form-source";
import { FormTemplatesService } from "./form-templates.service";
import { isBegun } from "./questions/answer";
import { sortQuestions } from "./questions/sort-questions";

declare module "@/base/events/app-events" {
  interface AppEvents {
    /** The signed-in person has handed a form on, completed or rejected it, or learnt that it is gone. */
    "form:processed": void;
    "form:deleted": void;
  }
}

interface Step {
  actionType: FormActionRequest["actionType"];
  /** Under which the lists of the next ones stand. Without it, the form is done. */
  recipients?: keyof FormRecipients;
}

/** What becomes of a form when whoever has it is ready. */
const STEPS: Record<FlowType, Partial<Record<FlowState, Step>>> = {
  LEVEL_ZERO: { INIT: { actionType: "ACCEPT", recipients: "CONFIRM" } },
  LEVEL_ONE: {
    INIT: { actionType: "FORWARD", recipients: "L1" },
    L1: { actionType: "ACCEPT" },
  },
  LEVEL_TWO: {
    INIT: { actionType: "FORWARD", recipients: "L1" },
    L1: { actionType: "FORWARD", recipients: "L2" },
    L2: { actionType: "ACCEPT" },
  },
};

interface StepOptions {
  source?: FormSource;
  isPreview?: boolean;
  /** Asked when it is saved. */
  mayGoOn?: () => boolean;
}

type Recipients = Pick<FormActionRequest, "recipientIds" | "restriction">;

const REJECTION: Partial<Record<FormContent["type"], [title: TextKey, body: TextKey]>> = {
  form: [
    "form-view-questions.popup.title.reject_form",
    "form-view-questions.popup.body.reject_form",
  ],
  survey: [
    "form-view-questions.popup.title.reject_survey",
    "form-view-questions.popup.body.reject_survey",
  ],
};

/** Whether the sender chooses who gets it next, among lists or people. */
export function asksForRecipients(
  form: Pick<FormInstance, "flowType" | "flowState" | "recipients">,
): boolean {
  const next = STEPS[form.flowType][form.flowState]?.recipients;
  const lists = next && form.recipients?.[next];
  return Boolean(next) && (!lists || lists.length > 1);
}

/** The way of a form: from a template over those who work on it to its end. */
export class FormStepsService {
  private readonly data = inject(FormDataService);
  private readonly templates = inject(FormTemplatesService);
  private readonly notifications = inject(NotificationFactory);
  private readonly serverErrors = inject(ServerErrorService);

  /** Not saved yet. */
  makeForm(template: FormTemplate): NewForm {
    const { id, version, ...content } = structuredClone(plain(template));
    return { ...content, templateId: id, templateVersion: version, flowState: "INIT" };
  }

  /**
   * What the person has begun and not sent. Two devices may have made a draft each: those without a word
   * go, and the others come up when this one was sent.
   */
  async loadMyInitForm(templateId: string): Promise<FormInstance | undefined> {
    try {
      const drafts = await this.data.loadMyInitForms(templateId);
      const written = drafts.filter((draft) => this.isWritten(draft));
      const draft = written.at(-1) ?? drafts.at(-1);
      const others = drafts.filter((other) => other !== draft && !written.includes(other));
      for (const { id } of others) this.deleteDraft(id).catch(() => undefined);
      return draft && sortQuestions(draft);
    } catch (error) {
      if (this.serverErrors.notFound(error)) return undefined;
      return this.serverErrors.logged(
        "FormCacheService: Error loading my forms in state init",
        Promise.reject(error),
      );
    }
  }

  async createForm(form: NewForm, source = formsOfMembers()): Promise<FormInstance> {
    const answer = source.create(form);
    return sortQuestions(await this.told("creating form", answer));
  }

  /** Fails with 409 where it was sent from elsewhere, or its template is gone: whoever shows it says so. */
  async updateForm(form: FormInstance, source = formsOfMembers()): Promise<FormInstance> {
    try {
      return sortQuestions(await source.update(form));
    } catch (error) {
      if (this.serverErrors.conflict(error)) {
        void this.templates.refreshFormTemplates();
        if (!source.isForVisitors) appEvents.emit("form:processed");
      } else if (!this.serverErrors.handleError(error, true)) {
        vlRemoteLogger.error("FormCacheService: Error updating form", error);
      }
      throw error;
    }
  }

  /**
   * Saves the form and hands it on, or completes it. Answers nothing where the person has changed his mind;
   * of a failure, he has been told. Only a conflict is left to the caller. What others have changed by then
   * can still hold it up.
   */
  async doNextStepForForm(
    form: FormInstance,
    options: StepOptions,
  ): Promise<FormInstance | undefined> {
    const step = STEPS[form.flowType][form.flowState];
    if (!step) throw new Error(`A form in ${form.flowState} of ${form.flowType} has no next step`);
    const handOn = (recipients: Recipients) => this.handOn(form, step, recipients, options);
    if (options.isPreview) return handOn(toMe());
    if (!step.recipients) return handOn({});
    const lists = form.recipients?.[step.recipients];
    if (lists?.length) {
      const chosen = await this.chooseList(lists);
      return chosen && handOn(chosen);
    }
    // A mail goes only to addresses that are configured.
    if (!lists && step.actionType === "FORWARD") return this.choosePeople(handOn);
    vlRemoteLogger.error("FormCacheService: No recipients are configured, can not process form");
    void this.notifications.unexpectedError();
    return undefined;
  }

  /** Answers nothing where the person has changed his mind. A conflict is left to the caller. */
  async rejectForm(
    { id, type }: FormInstance,
    source = formsOfMembers(),
  ): Promise<FormInstance | undefined> {
    const [title, body] = REJECTION[type] ?? [];
    if (!title || !body) throw new Error(`FormCacheService, rejectForm: Unsupported type ${type}`);
    const yes = t("common.button.yes_reject");
    if (!(await inject(VlPopupService).confirmDelete(t(title), t(body), yes))) return undefined;
    this.notifications.showWithSpinner();
    return this.process({ formId: id, actionType: "ABORT" }, source);
  }

  /** For a draft that has had its time. The person sees nothing of it. */
  async deleteDraft(formId: string): Promise<void> {
    await this.serverErrors.logged(
      "FormCacheService: Error deleting form",
      this.data.deleteForm(formId, { isUnasked: true }),
    );
    appEvents.emit("form:deleted");
  }

  /** Asks first. Answers whether it is gone; of a failure, the person has been told. */
  async deleteFormWithPopup(formId: string): Promise<boolean> {
    if (!(await inject(VlPopupService).showReallyDeleteQuestion())) return false;
    this.notifications.showWithSpinner();
    try {
      await this.told("deleting form", this.data.deleteForm(formId));
    } catch {
      return false;
    }
    this.notifications.hide();
    appEvents.emit("form:deleted");
    return true;
  }

  /** What the person reads when a form has got there. One that leaves by mail is done as soon as it is sent. */
  getStateMessage(state: Exclude<FlowState, "INIT">, form: FormContent): string {
    const { stateMessages, type, flowType } = form;
    const textOf = (one: typeof state) =>
      inject(VlLanguageService).getLanguageContentViaContainer(stateMessages[one]);
    return (
      (flowType === "LEVEL_ZERO" && textOf("L1")) ||
      textOf(state) ||
      t(`form-template-settings.default.confirmation_messages.${type}.${state}` as TextKey)
    );
  }

  /** Somebody has answered in it, or composed the campaign or survey. */
  private isWritten({ templateId, title, description, reminder, items, config }: FormInstance) {
    const template = this.templates.getCachedFormTemplateWrapper(templateId)?.formTemplate;
    const texts = [template?.title, template?.description];
    const isComposed = config.multiple && !isEqual([title, description], texts);
    return isComposed || Boolean(reminder) || items.some(isBegun);
  }

  private async handOn(
    form: FormInstance,
    { actionType, recipients: asksFor }: Step,
    recipients: Recipients,
    { source = formsOfMembers(), isPreview = false, mayGoOn = () => true }: StepOptions,
  ): Promise<FormInstance | undefined> {
    this.notifications.showWithSpinner();
    try {
      await this.updateForm(form, source);
    } catch (error) {
      this.notifications.hide();
      if (!this.serverErrors.conflict(error) && !this.serverErrors.handleError(error)) {
        void this.notifications.unexpectedError();
      }
      throw error;
    }
    if (!mayGoOn()) {
      this.notifications.hide();
      return undefined;
    }
    const preview = asksFor && { preview: isPreview };
    return this.process({ formId: form.id, actionType, ...recipients, ...preview }, source);
  }

  private async choosePeople(
    handOn: (recipients: Recipients) => Promise<FormInstance | undefined>,
  ): Promise<FormInstance | undefined> {
    let answer: Promise<FormInstance | undefined> | undefined;
    await inject(VlModalService).showAddUsersAndUserGroupsFromRight({
      selectUserGroupsEnabled: true,
      canInviteHimself: true,
      disableNextStepButtonIfEmptyList: true,
      nextStepButtonKeyIfEmptyList: "common.button.send",
      nextStepButtonKeyIfNotEmptyList: "common.button.send",
      titleKey: "common.label.user_and_user_groups",
      contextForRecentlyAddedUsersAndUserGroupsList: "add-form-recipients",
      use: (restriction) => {
        answer = handOn({ restriction });
        // After a conflict, nobody can send it any more.
        return answer.then(() => true, this.serverErrors.conflict);
      },
    });
    return answer;
  }

  private async chooseList(lists: readonly FormRecipient[]): Promise<Recipients | undefined> {
    const language = inject(VlLanguageService);
    const [only, ...others] = lists;
    const chosen =
      others.length === 0
        ? only?.id
        : await inject(VlModalService).showChooseElement({
            elementList: lists.map(({ id, title }) => ({
              value: id!,
              title: language.getLanguageContentViaContainer(title),
            })),
            dialogTitle: "form-template-view.label.choose-recipients",
            dialogHelptext: "form-template-view.helptext.choose-recipients",
            emptyTitleKey: "form-template-view.label.choose-recipients.title_empty",
          });
    return chosen ? { recipientIds: [chosen] } : undefined;
  }

  private async process(action: FormActionRequest, source: FormSource): Promise<FormInstance> {
    let form: FormInstance;
    try {
      form = await source.process(action);
    } catch (error) {
      if (this.serverErrors.conflict(error)) {
        this.notifications.hide();
        // It may still stand among what waits.
        if (!source.isForVisitors) appEvents.emit("form:processed");
      } else this.serverErrors.report(error, "FormCacheService: Error processing form");
      throw error;
    }
    if (!source.isForVisitors) {
      appEvents.emit("form:processed");
      // The person may have sent it as often as it allows.
      await this.templates.refreshFormTemplates();
    }
    return sortQuestions(form);
  }

  private told<T>(doing: string, answer: Promise<T>): Promise<T> {
    return this.serverErrors.told(`FormCacheService: Error ${doing}`, answer);
  }
}

const toMe = (): Recipients => ({ restriction: { userIds: [inject(UserService).getUserId()!] } });
