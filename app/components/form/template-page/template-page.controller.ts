import { nextTick, watch } from "vue";
import { appEvents } from "@/base/events/app-events";
import { t, type TextKey } from "@/base/language/texts";
import { LatestQuestion } from "@/base/requests/latest-question";
import { ActiveItems } from "@/base/router/active-items";
import { wait } from "@/base/utils/wait";
import { BadgeCacheService } from "@/common/badges/badge-cache.service";
import { BadgeResetService } from "@/common/badges/badge-reset.service";
import { FormExportService } from "@/common/forms/exports/form-export.service";
import { FormPdfExportService } from "@/common/forms/exports/form-pdf-export.service";
import type { FormInstance, FormSending, FormTemplate } from "@/common/forms/form";
import { sendingOf, waitsForMe } from "@/common/forms/form-history";
import { mayDesign } from "@/common/forms/form-rights";
import { FormSendingsService } from "@/common/forms/form-sendings.service";
import { formsOfMembers } from "@/common/forms/form-source";
import { FormStepsService } from "@/common/forms/form-steps.service";
import {
  FormTemplatesService,
  type FormTemplateWrapper,
} from "@/common/forms/form-templates.service";
import { FormsService } from "@/common/forms/forms.service";
import { Controller } from "@/controller";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { FormPages } from "./form-pages";
import { NewFormOfTemplate } from "./new-form";

const FIRST_ASSIGNMENTS = 3;
const MANY_ASSIGNMENTS = 50;
const PAGE = 10;
/** Between two documents that the browser saves, in milliseconds. */
const EXPORT_PACE = 500;

/** The page of a template: what waits for the person, what was sent with it, and a new one. */
export class TemplatePageController extends Controller {
  private readonly templates = inject(FormTemplatesService);
  private readonly forms = inject(FormsService);
  private readonly badges = inject(BadgeResetService);
  private readonly activeItems = inject(ActiveItems);
  private readonly notifications = inject(NotificationFactory);

  /** Every visit tells anew what is new. */
  visits = 0;
  readonly assignments = this.pagesOfAssignments(FIRST_ASSIGNMENTS);
  /** Of a campaign or survey, also those that are not shown yet: they are not among what was sent. */
  private readonly allAssignments = this.pagesOfAssignments(MANY_ASSIGNMENTS);
  readonly submissions = new FormPages(
    PAGE,
    (count, after) => this.forms.loadAllForms(this.templateId, count, after),
    latestFirst,
  );
  /** Of a campaign or survey. They come all at once, and are shown a page at a time. */
  sendings?: FormSending[];
  mostSendings = PAGE;
  readonly sendingsQuestion = new LatestQuestion();
  /** What is just being written. */
  exporting?: "pdf" | "excel";
  readonly newForm = new NewFormOfTemplate(() => this.template!, {
    source: formsOfMembers(),
    onSent: (form) => this.sent(form),
    onGone: () => appEvents.emit("navigate-request:home"),
  });

  constructor(readonly templateId: string) {
    super();
    const reload = () => void this.load();
    this.untilEnd(
      watch(
        () => this.isGone,
        (isGone) => isGone && this.leave(),
      ),
      // On a bad line, it may come long after the page was entered.
      watch(
        () => Boolean(this.template),
        (isThere) => isThere && this.isVisited && reload(),
      ),
      appEvents.on("form:processed", reload),
      appEvents.on("form:deleted", reload),
      appEvents.on("badges:forms", ({ id, grown }) => {
        if (id === this.templateId && grown.length > 0) reload();
      }),
      () => this.newForm.close(),
    );
  }

  override beforeEnter(): void {
    this.visits++;
    this.mostSendings = PAGE;
    void this.enter();
  }

  override entered(): void {
    this.activeItems.open({ formTemplateId: this.templateId });
  }

  override beforeLeave(): void {
    this.newForm.filling?.save();
    if (this.activeItems.formTemplateId === this.templateId) {
      this.activeItems.formTemplateId = undefined;
    }
  }

  get wrapper(): FormTemplateWrapper | undefined {
    return this.templates.getCachedFormTemplateWrapper(this.templateId);
  }

  get template(): FormTemplate | undefined {
    return this.wrapper?.formTemplate;
  }

  get hasFailedToLoadTemplates(): boolean {
    return this.templates.formTemplatesLoadingState.endsWith("error");
  }

  /** What waits for the person stands there, and not among what was sent. */
  get sentForms(): FormInstance[] {
    return this.submissions.shown.filter((form) => !waitsForMe(form));
  }

  get sentSendings(): FormSending[] {
    const { forms, question } = this.assignments.hasMore ? this.allAssignments : this.assignments;
    if (!forms && !question.hasFailed) return [];
    const waiting = new Set(forms?.map(({ multipleRefId }) => multipleRefId?.id));
    return this.sendings?.filter(({ refId }) => !waiting.has(refId.id)) ?? [];
  }

  get exportedSendings(): FormSending[] {
    return this.sendings?.filter((sending) => sending.currentUserHasPermissionToExport) ?? [];
  }

  get sentQuestion(): LatestQuestion {
    return this.template?.config.multiple ? this.sendingsQuestion : this.submissions.question;
  }

  get hasMore(): boolean {
    return this.submissions.hasMore || this.sentSendings.length > this.mostSendings;
  }

  async showMore(): Promise<void> {
    if (this.template?.config.multiple) this.mostSendings += PAGE;
    else if (!this.submissions.question.isOpen) await this.submissions.loadMore(PAGE);
  }

  async load(): Promise<void> {
    if (!this.template) return;
    await Promise.all([
      this.template.config.multiple ? this.loadSendings() : this.submissions.load(PAGE),
      this.assignments.load(this.mostAssignments),
    ]);
    if (this.template?.config.multiple && this.assignments.hasMore) {
      await this.allAssignments.load(MANY_ASSIGNMENTS);
      await this.allAssignments.find(() => false);
    }
    void this.countAsSeen();
  }

  answer(form: FormInstance): void {
    this.forms.showAnswerInput(form);
  }

  showDetails(shown: FormInstance | FormSending): void {
    inject(FormSendingsService).showDetails(this.template!, shown);
  }

  async openSettings(): Promise<void> {
    const dialogs = inject(VlModalService);
    const formTemplate = this.template!;
    const change = mayDesign(formTemplate.type)
      ? dialogs.showAddOrEditFormTemplate({ formTemplate })
      : dialogs.showFormTemplateSettingsNotAppAdmin({ formTemplate });
    if (await change) void this.load();
  }

  /** A link names a sending that the person is to answer, or one form. */
  async openLinked({ multipleRefId, formId }: { multipleRefId?: string; formId?: string }) {
    if (formId) return this.forms.showForm(formId);
    this.notifications.showWithSpinner();
    const isMeant = (one: FormInstance) => one.multipleRefId?.id === multipleRefId;
    // The page may have been there before it was sent.
    if (this.assignments.forms && !this.assignments.forms.some(isMeant)) {
      await this.assignments.load(this.mostAssignments);
    }
    const form = await this.assignments.find(isMeant);
    this.notifications.hide();
    if (form) {
      appEvents.emit("close-all-modals");
      this.answer(form);
    } else if (this.assignments.question.hasFailed || this.template?.type === "form") {
      void this.notifications.unexpectedError();
    } else {
      const key = `${this.template?.type}.no_longer_needs_to_be_filled_out`;
      await inject(VlPopupService).alert(
        t(`form-instance-list.popup.title.${key}` as TextKey),
        t(`form-instance-list.popup.body.${key}` as TextKey),
        t("common.button.ok_got_it"),
      );
    }
  }

  /** Each as a document of its own, also those that are not shown yet. */
  async exportAllFormsAsPdf(): Promise<void> {
    const pages = [this.assignments, this.submissions];
    await this.export("pdf", async () => {
      for (const page of pages) await page.find(() => false);
      if (pages.some(({ question }) => question.hasFailed)) {
        return this.notifications.unexpectedError();
      }
      const pdfs = inject(FormPdfExportService);
      const forms = [...(this.assignments.forms ?? []), ...this.sentForms];
      for (const form of forms) await Promise.all([pdfs.generateFormPdf(form), wait(EXPORT_PACE)]);
    });
  }

  /** All forms in one table, or each campaign or survey in one of its own. */
  async exportAllAsExcel(): Promise<void> {
    const exports = inject(FormExportService);
    await this.export("excel", async () => {
      if (this.template!.config.multiple) await exports.exportSendings(this.exportedSendings);
      else await exports.generateExportFileAllForms(this.template!);
      this.notifications.success();
    });
  }

  private async export(kind: "pdf" | "excel", work: () => Promise<void>): Promise<void> {
    this.exporting = kind;
    // Of failures, the person has been told.
    await work().catch(() => undefined);
    this.exporting = undefined;
  }

  private async enter(): Promise<void> {
    if (this.template) return this.load();
    try {
      if (!(await this.templates.findFormTemplate(this.templateId))) this.leave();
    } catch {
      // The page says so, and offers to try it again.
    }
  }

  /** What is new is marked first. A link may lead here before the app knows of it. */
  private async countAsSeen(): Promise<void> {
    await inject(BadgeCacheService).untilKnown();
    await nextTick();
    if (!this.wrapper || !this.isVisited) return;
    void this.badges.resetBadgeFormConfirm(this.wrapper);
    void this.badges.resetBadgeFormCancel(this.wrapper);
    void this.badges.resetBadgeFormAssignmentAndReminders(this.wrapper);
  }

  private leave(): void {
    if (this.isVisited) appEvents.emit("navigate-request:home");
  }

  /** It was deleted, or the company has switched off its kind. */
  private get isGone(): boolean {
    const { formTemplatesLoadingState } = this.templates;
    return !this.template && formTemplatesLoadingState === "form_templates_loaded";
  }

  /** Those that show already stay. */
  private get mostAssignments(): number {
    return Math.max(this.assignments.shown.length, FIRST_ASSIGNMENTS);
  }

  private pagesOfAssignments(atFirst: number): FormPages {
    return new FormPages(atFirst, (count, after) =>
      this.forms.loadFormAssignments(count, this.template!.type, after, this.templateId),
    );
  }

  private async loadSendings(): Promise<void> {
    const sendings = await this.sendingsQuestion.ask(() =>
      this.forms.loadFormTemplateMultipleIds(this.templateId),
    );
    if (sendings) this.sendings = sendings;
  }

  /** The template may be gone by then. */
  private sent(form: FormInstance): void {
    if (form.flowState === "INIT") return;
    const message = inject(FormStepsService).getStateMessage(form.flowState, form);
    this.notifications.successWithLongShowTime(message);
  }
}

function latestFirst(forms: FormInstance[]): FormInstance[] {
  const timeOf = (form: FormInstance) => sendingOf(form)?.at ?? "";
  return forms.toSorted((one, other) => timeOf(other).localeCompare(timeOf(one)));
}
