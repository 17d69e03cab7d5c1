/*
 * Stands behind a dialog about one form template, where a person can mark it as a favorite and may
 * see its changes. Entering starts loadAudits, which asks worksOnForms first and fetches the
 * audits only after a yes. The favorite mark is not kept here but read from the wrapper that the
 * service has cached.
 */
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { UserService } from "@/base/session/user.service";
import type { FormTemplate, FormTemplateAudit } from "@/common/forms/form";
import {
  FormTemplatesService,
  type FormTemplateWrapper,
} from "@/common/forms/form-templates.service";
import { unite } from "@/common/users/restriction";
import { UserGroupCacheService } from "@/common/users/user-group-cache.service";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";

/** What people can do with a template that others design. Those who work on its forms see who has changed it. */
export class FormTemplateSettingsNotAppAdminController extends DialogController<
  { formTemplate: FormTemplate },
  never
> {
  /**
   * Has to stand before name, as fields are set up in order and name calls it.
   */
  private readonly templates = inject(FormTemplatesService);

  readonly template = this.parameters.formTemplate;
  readonly name = this.templates.nameOf(this.template);
  /** The latest come first. */
  audits: FormTemplateAudit[] = [];

  override beforeEnter(): void {
    // Nobody waits for this, so audits is empty until the answer arrives.
    void this.loadAudits();
  }

  get isFavorite(): boolean {
    return Boolean(this.wrapper?.formTemplate.favorite);
  }

  markFormTemplateAsFavorite(): void {
    if (this.wrapper) void this.templates.markFormTemplateAsFavorite(this.wrapper);
  }

  private get wrapper(): FormTemplateWrapper | undefined {
    return this.templates.getCachedFormTemplateWrapper(this.template.id);
  }

  private async loadAudits(): Promise<void> {
    if (!(await this.worksOnForms())) return;
    try {
      const audits = await this.templates.loadFormTemplateAudits(this.template.id);
      // toReversed makes a new array and leaves the one from the service in its order.
      this.audits = (audits ?? []).toReversed();
    } catch {
      // Failing to load the audits closes the dialog, whereas a failed check of the groups is
      // logged and just leaves the list empty.
      this.closeModal();
    }
  }

  private async worksOnForms(): Promise<boolean> {
    const { type, recipients } = this.template;
    const lists = type === "form" ? [...(recipients?.L1 ?? []), ...(recipients?.L2 ?? [])] : [];
    if (lists.length === 0) return false;
    const { userIds, userGroupIds } = unite(lists.map(({ restriction }) => restriction));
    const userId = inject(UserService).getUserId()!;
    try {
      const groups = inject(UserGroupCacheService);
      // The await is needed: without it, a rejected promise would leave the method past this
      // catch.
      return await groups.isUserPartOfUserGroups(userId, userIds, userGroupIds);
    } catch (error) {
      vlRemoteLogger.error(
        "FormTemplateSettingsNotAppAdminController: Error loading user visibility",
        error,
      );
      return false;
    }
  }
}
