/*
 * Lists the form templates of one type for administrators and lets them order, edit and open
 * these. load fetches all types and splits them: templates is for the screen, others is kept so
 * that saveOrder can send a complete order. Editing and a successful reordering end with another
 * load, so the lists follow the service.
 */
import { t } from "@/base/language/texts";
import { LatestQuestion } from "@/base/requests/latest-question";
import type { FormTemplate, FormType } from "@/common/forms/form";
import { FormTemplatesService } from "@/common/forms/form-templates.service";
import { Controller } from "@/controller";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { NotificationFactory } from "@/ui/notification/notification.factory";

/** All templates of one type, in the order of the side menu. */
export class FormTemplatesController extends Controller {
  private readonly service = inject(FormTemplatesService);
  private readonly notifications = inject(NotificationFactory);

  readonly loading = new LatestQuestion();
  templates?: FormTemplate[];
  private others: FormTemplate[] = [];

  constructor(private readonly type: FormType) {
    super();
  }

  override beforeEnter(): void {
    void this.load();
  }

  override end(): void {
    // Gives up a load that is still under way before the controller ends.
    this.loading.drop();
    super.end();
  }

  async load(): Promise<void> {
    const all = await this.loading.ask(() => this.service.loadFormTemplatesForAdminRealm());
    // ask can return without an answer, and then both lists stay as they were.
    if (!all) return;
    this.templates = all.filter(({ type }) => type === this.type);
    this.others = all.filter(({ type }) => type !== this.type);
  }

  async saveOrder(): Promise<void> {
    this.notifications.showWithSpinner();
    try {
      // Templates of the other types go first in the order they were loaded, then those of this
      // type as arranged on the screen. The lists must have been loaded before.
      await this.service.reorderFormTemplates([...this.others, ...this.templates!]);
    } catch {
      // After a failure there is neither a reload nor a success message, so the screen keeps the
      // order that was tried.
      return;
    }
    await this.load();
    this.notifications.success();
  }

  /** A new template is there from the moment in which somebody begins with it. */
  async edit(formTemplate?: FormTemplate): Promise<void> {
    const { type } = this;
    await inject(VlModalService).showAddOrEditFormTemplate(
      formTemplate ? { formTemplate } : { type },
    );
    // Loads whatever the dialog answers, because a new template may exist even if nobody has
    // finished it.
    await this.load();
  }

  /** Administrators see all templates here, and there only those that are meant for them. */
  async view({ id }: FormTemplate): Promise<void> {
    // The cache decides: a template that is missing there leads to the message below instead of
    // its page.
    if (this.service.getCachedFormTemplateWrapper(id)) {
      await inject(NavigationService).navigateToFormTemplate(id);
      return;
    }
    void this.notifications.error(
      t("common.notification.body.no_read_permission"),
      t("common.notification.title.no_read_permission"),
    );
  }
}
