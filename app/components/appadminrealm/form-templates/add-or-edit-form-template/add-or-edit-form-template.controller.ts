/*
 * Runs the dialog in which a form, campaign or survey is designed. A new template is created in
 * the back end shortly after opening, an existing one is edited at once, and both are later saved
 * by laying the changes over the present version. The work lives in edited, which duplicate
 * replaces with a copy, so other code has to read it afresh instead of holding on to it. Texts
 * still in the editors are fetched through takeTexts before anything depends on the draft.
 */
import { t } from "@/base/language/texts";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { UserService } from "@/base/session/user.service";
import { plain } from "@/base/storage/stored-entry";
import { warnOnReloadPage } from "@/base/utils/leave-page";
import type { FormFieldConfig, FormTemplate, FormType } from "@/common/forms/form";
import { FormTemplatesService } from "@/common/forms/form-templates.service";
import { nameOfDesign } from "@/common/forms/new-design";
import { newTemplate } from "@/common/forms/new-template";
import { PermissionService } from "@/common/security/permission.service";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { type Keepable, keepChanges } from "@/ui/forms/kept-changes";
import { laidOver } from "@/ui/forms/laid-over";
import { RecordDialogController } from "@/ui/modal/record-dialog";
import { EditedTemplate } from "./edited-template";
import { completeQuestion } from "./question-settings";

/** One that is there, or the type of a new one. */
type Parameters =
  { formTemplate: FormTemplate; type?: undefined } | { formTemplate?: undefined; type: FormType };

type Result =
  | { resultType: "form_template_updated_or_created"; formTemplate: FormTemplate }
  | { resultType: "form_template_deleted" };

/** Whoever closes the dialog at once has made nothing. */
const CREATION_DELAY = 500;

/** Designs a form, campaign or survey. */
export class AddOrEditFormTemplateController extends RecordDialogController<Parameters, Result> {
  private readonly templates = inject(FormTemplatesService);

  readonly isAdmin = inject(UserService).hasRoleAdmin();
  /**
   * Fixed at opening and not updated when a new template gets its id: write uses it to decide
   * whether a creation has to come first.
   */
  readonly wasThere = Boolean(this.parameters.formTemplate);
  isCopy = false;
  /**
   * Must stay above kept, whose name and access functions read edited.
   */
  edited = this.begin();
  private readonly kept = keepChanges(this.nameToKeep, this.asKept());
  /** The question that is being edited. The others show as people will see them. */
  chosen?: FormFieldConfig;
  /** Hands over what was typed last. The view does it. */
  takeTexts = () => {};
  /** In whose texts pictures are still on their way. */
  readonly sendingLanguages = new Set<string>();
  /**
   * The creation that is running or done, shared by the timer and by saving. Undefined before the
   * first attempt and again after a failed one.
   */
  private creation?: Promise<void>;
  /** What the person wants. Without it, that stays as it is. */
  private published?: boolean;

  constructor(parameters: Parameters, closeModal: (result?: Result) => void) {
    super(parameters, closeModal);
    this.untilEnd(warnOnReloadPage());
    if (this.wasThere) return;
    if (!this.isCampaign) this.chosen = this.edited.questions[0];
    // A failure goes unreported here because saving tries again and reports its own.
    const timer = setTimeout(() => this.create().catch(() => undefined), CREATION_DELAY);
    // Closing the dialog within the 500 ms cancels the timer, so no empty template is left behind.
    this.untilEnd(() => clearTimeout(timer));
  }

  get type(): FormType {
    return this.edited.draft.type;
  }

  get isCampaign(): boolean {
    return this.type === "campaign";
  }

  get isBusy(): boolean {
    // Pictures count as well: until they have arrived, the texts that contain them are not
    // finished.
    return this.isSaving || this.sendingLanguages.size > 0;
  }

  override hasUnsavedChanges(): boolean {
    // Without this, words that are still in an editor would not count as a change.
    this.takeTexts();
    return this.edited.hasChanges;
  }

  // Questions

  addQuestion(): void {
    // The new question goes behind the chosen one, or to the end if none is chosen, and becomes
    // the chosen one itself.
    this.chosen = this.edited.addQuestion(this.chosen);
  }

  copyQuestion(question: FormFieldConfig): void {
    this.chosen = this.edited.copyQuestion(question);
  }

  removeQuestion(question: FormFieldConfig): void {
    this.edited.removeQuestion(question);
    this.chosen = undefined;
  }

  // The whole template

  async openSettings(): Promise<void> {
    this.takeTexts();
    // The settings dialog works on a copy, so closing it without a result leaves the draft as it
    // was.
    const formTemplate = this.edited.takeCopy();
    const changed = await inject(VlModalService).showFormTemplateSettings({ formTemplate });
    if (changed) this.edited.takeSettings(changed);
  }

  /** What was changed here and not saved goes into the copy. */
  async duplicate(): Promise<void> {
    this.takeTexts();
    const copy = this.edited.makeCopy(t("common.label.copy"));
    this.notifications.showWithSpinner(t("common.notification.save_progress"));
    try {
      await copy.create();
    } catch {
      return;
    }
    this.notifications.hide();
    // Reached after a successful creation, so the open template stays in place if the back end
    // refuses the copy.
    this.edited = copy;
    this.chosen = this.isCampaign ? undefined : this.edited.questions[0];
    this.isCopy = true;
    // Comes after the exchange above, because nameToKeep reads the id from edited.
    this.kept.rename(this.nameToKeep);
  }

  override async save(published?: boolean): Promise<void> {
    this.takeTexts();
    // Stored in a field because super.save takes no argument; mayBeSaved and write read it from
    // there.
    this.published = published;
    await super.save();
  }

  async delete(): Promise<void> {
    // The id is taken before the question is asked. It exists for templates the back end knows,
    // which is a precondition here.
    const [title, id] = [
      `popup.title.delete-${this.type}-template` as const,
      this.edited.draft.id!,
    ];
    await this.deleteWith(
      t(`add-or-edit-form-template.${title}`),
      t("add-or-edit-form-template.popup.body.delete-form-template"),
      () => this.templates.deleteFormTemplate(id),
      { resultType: "form_template_deleted" },
    );
  }

  protected async mayBeSaved(): Promise<boolean> {
    if (!(await this.edited.languages.areComplete())) return false;
    const { published, config, recipients, selectRestriction } = this.edited.draft;
    // Nobody sees a draft.
    if (!published && this.published === undefined) return true;
    const { activeInInternalArea, activeInPublicArea } = config;
    const openSettings = () => void this.openSettings();
    const areas = { activeInInternalArea, activeInPublicArea, openSettings };
    const permissions = inject(PermissionService);
    // Takes the first CONFIRM recipient. Without one the list holds undefined, which is passed on
    // as it is.
    const readers = [recipients?.CONFIRM?.[0]?.restriction];
    // With config.multiple set, the question about the readers comes first, and a no there ends
    // the check. Otherwise just the question about who may select the template is asked.
    return (
      (!config.multiple ||
        (await permissions.showReallySaveDialogWithFeedbackRestrictionWarningSurveyCampaign({
          restrictions: readers,
          ...areas,
        }))) &&
      permissions.showReallySaveDialogWithRestrictionWarningFormCampaignSurvey({
        restrictions: [selectRestriction],
        ...areas,
      })
    );
  }

  protected async write(): Promise<Result> {
    // Saving after 200 ms creates the template right away, and the timer at 500 ms then gets the
    // same promise. Either way the id is there before loadPresent needs it.
    if (!this.wasThere) await this.create();
    const { edited } = this;
    const merged = await laidOver(edited, () => this.templates.loadPresent(edited.draft.id!));
    const formTemplate = await this.templates.updateFormTemplate({
      ...merged,
      published: this.published ?? merged.published,
    });
    return { resultType: "form_template_updated_or_created", formTemplate };
  }

  private begin(): EditedTemplate {
    const { parameters } = this;
    if (parameters.formTemplate) return new EditedTemplate(plain(parameters.formTemplate));
    const template = newTemplate(parameters.type);
    const language = inject(VlLanguageService).getLanguage();
    // The title needs an entry for the language first: EditedTemplate.write drops texts in a
    // language that the title does not have.
    template.title[language] = "";
    for (const question of template.items) completeQuestion(question, language);
    return new EditedTemplate(template);
  }

  /** Once. After a failure nothing that was typed is lost: whoever saves it tries again. */
  private create(): Promise<void> {
    // The success branch moves the kept changes from the name for a new template to the one with
    // its id, which exists from then on.
    this.creation ??= this.edited.create().then(
      () => this.kept.rename(this.nameToKeep),
      (error) => {
        this.creation = undefined;
        // Thrown on so that a save stops here instead of updating a template without an id.
        throw error;
      },
    );
    return this.creation;
  }

  private get nameToKeep(): string {
    return nameOfDesign(this.edited.draft.id ?? `new ${this.type}`);
  }

  /** A copy may take the place of the template that was opened. */
  private asKept(): Keepable {
    // The getter below has its own this, so the controller is reached through this arrow function.
    // It looks up edited on every use and therefore finds the copy after duplicate.
    const getEdited = () => this.edited;
    return {
      get hasChanges() {
        return getEdited().hasChanges;
      },
      takeChanges: () => getEdited().takeChanges(),
      giveBack: (changes) => getEdited().giveBack(changes as never),
      reset: () => getEdited().reset(),
    };
  }
}
