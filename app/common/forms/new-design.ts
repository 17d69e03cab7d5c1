import { inject } from "@/registry";
import { namesOfLeftChanges } from "@/ui/forms/left-changes";
import type { FormTemplate, FormType } from "./form";
import { FormTemplatesService } from "./form-templates.service";

/** Under this name, what stands changed in a template is kept. */
export const nameOfDesign = (templateId: string) => `formTemplate/${templateId}`;

/**
 * What to open for a new template. Whoever was cut short before he could save one goes on with that: without a
 * name, nobody finds it among the drafts.
 */
export async function newDesign(
  type: FormType,
): Promise<{ formTemplate: FormTemplate } | { formTemplate?: undefined; type: FormType }> {
  const left = namesOfLeftChanges();
  if (!left.some((name) => name.startsWith(nameOfDesign("")))) return { type };
  const templates = inject(FormTemplatesService);
  const all = await templates.loadFormTemplatesForAdminRealm().catch(() => []);
  const formTemplate = all.find(
    (one) =>
      one.type === type &&
      !one.published &&
      !templates.nameOf(one) &&
      left.includes(nameOfDesign(one.id)),
  );
  return formTemplate ? { formTemplate } : { type };
}
