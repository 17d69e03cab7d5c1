/*
 * Finds the template by its id, opens a new form from it, and leads the visitor to the
 * confirmation once it is sent, or to the start page if there is nothing to fill in.
 */
import { appRouter } from "@/base/router/app-router";
import type { FormInstance, FormTemplate } from "@/common/forms/form";
import { formsOfVisitors } from "@/common/forms/form-source";
import { FormTemplatesService } from "@/common/forms/form-templates.service";
import { Controller } from "@/controller";
import { inject } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { NewFormOfTemplate } from "../template-page/new-form";

/** A form that visitors fill in. The back end gets nothing of it until they send it. */
export class PublicFormController extends Controller {
  private readonly templates = inject(FormTemplatesService);
  /**
   * The template is passed as a function because it is read from the cache, which may still be
   * empty when the controller is created.
   */
  readonly newForm = new NewFormOfTemplate(() => this.template!, {
    source: formsOfVisitors(),
    onSent: (form) => this.sent(form),
    onGone: () => this.leave(),
  });

  constructor(private readonly templateId: string) {
    super();
    this.untilEnd(() => this.newForm.close());
    void this.open();
  }

  get template(): FormTemplate | undefined {
    return this.templates.getCachedFormTemplateWrapper(this.templateId)?.formTemplate;
  }

  get hasFailed(): boolean {
    // Either step can fail: loading the template or opening the form made from it.
    return this.newForm.hasFailed || this.templates.formTemplatesLoadingState.endsWith("error");
  }

  async open(): Promise<void> {
    try {
      const template = await this.templates.findFormTemplate(this.templateId);
      // The visitor may have left during the loading. Without the check, a form would be opened
      // after its closing, or he would be sent to the start page from elsewhere.
      if (template && !this.hasEnded) await this.newForm.open();
      else if (!this.hasEnded) this.leave();
    } catch {
      // The page says so, and offers to try it again.
    }
  }

  private sent({ flowState }: FormInstance): void {
    const values = { formTemplateId: this.templateId, flowState };
    void inject(NavigationService).navigate("public.main.form-confirmation", values, true);
  }

  private leave(): void {
    void appRouter.replace("/");
  }
}
