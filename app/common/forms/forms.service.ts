import { t, type TextKey } from "@/base/language/texts";
import { afterSignOut } from "@/base/session/sign-out";
import { UserService } from "@/base/session/user.service";
import { wait } from "@/base/utils/wait";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import type { FormInstance, FormSending, FormType } from "./form";
import { FormDataService } from "./form-data.service";
import { sortQuestions } from "./questions/sort-questions";

/** Many notifications name forms, and people see them only when they open the panel. */
const ASSIGNMENT_DELAY = 3000;
/** Whoever closes a form at once has not read it. */
const READ_DELAY = 1000;

const GONE: [title: TextKey, body: TextKey] = [
  "mynotifications.popup.title.does_not_exist_anymore",
  "mynotifications.popup.body.does_not_exist_anymore",
];
const NO_ACCESS: [title: TextKey, body: TextKey] = [
  "mynotifications.popup.title.entry_cannot_be_opened",
  "mynotifications.popup.body.entry_cannot_be_opened",
];

/** The forms that people have filled in, and the campaigns and surveys that were sent. */
export class FormsService {
  private readonly data = inject(FormDataService);
  private readonly serverErrors = inject(ServerErrorService);
  private readonly notifications = inject(NotificationFactory);
  /** Those that notifications name. */
  private readonly assignments = new Map<string, Promise<FormInstance>>();
  private readonly marked = new Set<string>();

  constructor() {
    afterSignOut(() => {
      this.assignments.clear();
      this.marked.clear();
    });
  }

  async loadForm(formId: string): Promise<FormInstance> {
    const answer = this.data.loadForm(formId);
    return sortQuestions(await this.logged("loading form", answer));
  }

  /** Asks once for each, and again only after a failure. */
  loadFormAssignment(formId: string): Promise<FormInstance> {
    const known = this.assignments.get(formId);
    if (known) return known;
    const user = inject(UserService);
    const { signInNumber } = user;
    const loading = wait(ASSIGNMENT_DELAY).then(() => {
      if (signInNumber !== user.signInNumber) throw new Error("The sign-in has ended");
      return this.loadForm(formId);
    });
    this.assignments.set(formId, loading);
    loading.catch(() => {
      // Whoever is signed in by now may have asked for it, too.
      if (this.assignments.get(formId) === loading) this.assignments.delete(formId);
    });
    return loading;
  }

  /** What waits for the person, a page at a time: it goes on after `fromFormId`. */
  async loadFormAssignments(
    fetchSize: number,
    type: FormType,
    fromFormId?: string,
    templateId?: string,
  ): Promise<FormInstance[]> {
    const answer = this.data.loadFormAssignments(fetchSize, type, fromFormId, templateId);
    return (await this.logged("loading form assignments", answer)).map(sortQuestions);
  }

  /** Those that the person has sent, or may see, a page at a time: it goes on after `fromFormId`. */
  async loadAllForms(
    templateId: string,
    fetchSize?: number,
    fromFormId?: string,
  ): Promise<FormInstance[]> {
    const answer = this.data.loadAllForms(templateId, fetchSize, fromFormId);
    return (await this.logged("loading all forms", this.orNone(answer))).map(sortQuestions);
  }

  async loadFormsWithMultipleId(templateId: string, refId: string): Promise<FormInstance[]> {
    const answer = this.data.loadFormsWithMultipleId(templateId, refId);
    const forms = await this.logged("loading forms with multiple id", this.orNone(answer));
    return forms.map(sortQuestions);
  }

  /** The latest come first. */
  async loadFormTemplateMultipleIds(templateId: string): Promise<FormSending[]> {
    const answer = this.data.loadFormTemplateMultipleIds(templateId);
    const sendings = await this.logged("loading form template multiple ids", this.orNone(answer));
    return sendings.map(sortQuestions).sort((a, b) => b.sentAt.localeCompare(a.sentAt));
  }

  /**
   * Opens a form by its id, as links and notifications name it. Answers whether the person can see it, as
   * far as that is known.
   */
  async showForm(formId: string): Promise<boolean> {
    this.notifications.showWithSpinner();
    try {
      const form = await this.loadForm(formId);
      this.notifications.hide();
      this.showAnswerInput(form);
      return true;
    } catch (error) {
      this.notifications.hide();
      const reason =
        (this.serverErrors.notFound(error) && GONE) ||
        (this.serverErrors.badRequest(error) && NO_ACCESS);
      if (!reason) {
        this.serverErrors.report(error, "FormsService: Error loading a form");
        return true;
      }
      const [title, body] = reason;
      await inject(VlPopupService).alert(t(title), t(body), t("common.button.ok_got_it"));
      return false;
    }
  }

  /** The dialog loads the form anew: others may have worked on it since it was listed. */
  showAnswerInput(form: FormInstance): void {
    void this.markAsRead(form);
    void inject(VlModalService).showFormInstanceAnswerInput({ form });
  }

  /** Once. The person sees nothing of it. */
  private async markAsRead({ id, config, flowState }: FormInstance): Promise<void> {
    if (!config.multiple || flowState !== "L1" || this.marked.has(id)) return;
    this.marked.add(id);
    await wait(READ_DELAY);
    const answer = this.data.markFormAsRead(id);
    await this.logged("marking form as read", answer).catch(() => this.marked.delete(id));
  }

  private async orNone<T>(answer: Promise<T[]>): Promise<T[]> {
    try {
      return await answer;
    } catch (error) {
      if (this.serverErrors.notFound(error)) return [];
      throw error;
    }
  }

  private logged<T>(doing: string, answer: Promise<T>): Promise<T> {
    return this.serverErrors.logged(`FormCacheService: Error ${doing}`, answer);
  }
}
