import type { FormBadgeKey } from "@/common/badges/badge";
import { inject } from "@/registry";
import type { FormInstance } from "./form";
import { FormTemplatesService } from "./form-templates.service";

/** What is new of a form. Of a sending, the form that it was made from stands for it. */
export interface FormMarks {
  isNew: boolean;
  isReminded: boolean;
  /** Somebody has completed or rejected it. */
  isNewlyCompleted: boolean;
}

export function marksOf({ id, templateId }: Pick<FormInstance, "id" | "templateId">): FormMarks {
  const wrapper = inject(FormTemplatesService).getCachedFormTemplateWrapper(templateId);
  const has = (...keys: FormBadgeKey[]) =>
    keys.some((key) => wrapper?.badgesFromServer?.[key]?.values.some((one) => one.id === id));
  return {
    isNew: has("templateFormAssignment"),
    isReminded: has("templateFormReminderCampaign", "templateFormReminderSurvey"),
    isNewlyCompleted: has("templateFormConfirm", "templateFormCancel"),
  };
}
