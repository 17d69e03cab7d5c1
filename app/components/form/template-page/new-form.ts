import dayjs from "dayjs";
import { t, tMarkup } from "@/base/language/texts";
import { says } from "@/base/records/says";
import { oneWindowAtATime } from "@/base/storage/open-windows";
import type { FormFieldConfig, FormInstance, FormTemplate, NewForm } from "@/common/forms/form";
import type { FormSource } from "@/common/forms/form-source";
import { FormStepsService } from "@/common/forms/form-steps.service";
import { answerOf } from "@/common/forms/questions/answer";
import { Live } from "@/live";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import { FormFilling, type FillingHost } from "../fill/form-filling";
import { LeftForms } from "../fill/left-forms";

/** A draft that is older, in days, gives way to a new version of its template without a word. */
const OLD = 5;

interface Host {
  source: FormSource;
  onSent(form: FormInstance): void;
  /** Leaves the page. The person is told why. */
  onGone(): void;
}

/** What somebody begins with a template: a draft on the back end, from its first word until it is sent. */
export class NewFormOfTemplate extends Live {
  filling?: FormFilling;
  /** A preview takes the draft with it, and the next one is made. */
  private remaking?: Promise<void>;
  /** With all that the preview said, until the back end has it. */
  private next?: NewForm;
  isOpening = false;
  hasFailed = false;
  private readonly steps = inject(FormStepsService);

  constructor(
    private readonly getTemplate: () => FormTemplate,
    private readonly host: Host,
  ) {
    super();
  }

  /** Opens the present draft, or a new one. Of a failure, the person has been told. */
  async open(): Promise<void> {
    if (this.isOpening || this.filling || this.goOn()) return;
    this.isOpening = true;
    this.hasFailed = false;
    try {
      await this.remaking;
      const form = await (this.host.source.isForVisitors ? this.create() : this.findDraft());
      this.filling = new FormFilling(form, this.hostOfFilling);
    } catch {
      this.hasFailed = true;
    } finally {
      this.isOpening = false;
    }
  }

  /** What was written is saved. */
  close(): void {
    this.filling?.end();
    this.filling = undefined;
  }

  private async create(): Promise<FormInstance> {
    const form = this.next ?? this.steps.makeForm(this.getTemplate());
    const created = await this.steps.createForm(form, this.host.source);
    this.next = undefined;
    return created;
  }

  private get hostOfFilling(): FillingHost {
    return {
      source: this.host.source,
      onSent: (sent, isPreview) => {
        const written = this.filling!.edited.takeCopy();
        this.close();
        if (isPreview) this.remaking = this.remake(written);
        this.host.onSent(sent);
      },
      onGone: () => {
        this.close();
        this.host.onGone();
      },
    };
  }

  private goOn(): boolean {
    const { id } = this.getTemplate();
    this.filling = inject(LeftForms).find(
      ({ templateId, flowState }) => templateId === id && flowState === "INIT",
    );
    this.filling?.goOn(this.hostOfFilling);
    return Boolean(this.filling);
  }

  /** A draft of an earlier version may go. */
  private async findDraft(): Promise<FormInstance> {
    const draft = await this.findOrCreate();
    const isPresent = draft.templateVersion === this.getTemplate().version;
    return isPresent || !(await mayBeReplaced(draft)) ? draft : this.findOrCreate(draft.id);
  }

  /** All windows fill in the same draft, also where another one has just replaced it. */
  private findOrCreate(outdatedId?: string): Promise<FormInstance> {
    return this.inTurn(async () => {
      const { id } = this.getTemplate();
      const draft = await this.steps.loadMyInitForm(id).catch((error: unknown) => {
        const isTold = inject(ServerErrorService).handleError(error);
        if (!isTold) void inject(NotificationFactory).unexpectedError();
        throw error;
      });
      if (draft && draft.id !== outdatedId && says(draft, this.next)) {
        this.next = undefined;
        return draft;
      }
      if (outdatedId) await this.steps.deleteDraft(outdatedId).catch(() => undefined);
      return this.create();
    });
  }

  /** The next draft says the same. */
  private async remake(written: FormInstance): Promise<void> {
    const { title, description, languagesDocumentEmbeddedGalleryIds, reminder } = written;
    const fresh = this.steps.makeForm(this.getTemplate());
    const items = fresh.items.map((question) => withAnswer(question, written.items));
    const texts = { title, description, languagesDocumentEmbeddedGalleryIds, reminder };
    this.next = { ...fresh, ...texts, items };
    // Of a failure, the person has been told. Whoever opens the form again tries it again.
    await this.inTurn(() => this.create()).catch(() => undefined);
  }

  private inTurn(work: () => Promise<FormInstance>): Promise<FormInstance> {
    return oneWindowAtATime(`draft/${this.getTemplate().id}`, work);
  }
}

async function mayBeReplaced({ histories }: FormInstance): Promise<boolean> {
  const createdAt = histories.find(({ from }) => !from)?.createdAt;
  if (createdAt && dayjs().diff(createdAt, "day") > OLD) return true;
  const isSure = await inject(VlPopupService).confirm(
    t("form-view-questions.popup.title.get_new_template_version"),
    tMarkup("form-view-questions.popup.body.get_new_template_version"),
    t("common.button.yes_update"),
  );
  return Boolean(isSure);
}

function withAnswer(question: FormFieldConfig, answered: FormFieldConfig[]): FormFieldConfig {
  const before = answered.find(({ id }) => id === question.id);
  return before ? { ...question, ...answerOf(before) } : question;
}
