import { UserService } from "@/base/session/user.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { inject } from "@/registry";
import type { FormTemplate, FormType } from "./form";

/** Administrators and, where the company allows it, superiors. */
export function mayDesign(type: FormType): boolean {
  const user = inject(UserService);
  const company = inject(TenantConfigurationService).getTenantProperties();
  const isOpenToSuperiors = {
    form: company.createFormTemplateSuperiorEnabled,
    campaign: company.createCampaignTemplateSuperiorEnabled,
    survey: company.createSurveyTemplateSuperiorEnabled,
  };
  return user.hasRoleAdmin() || Boolean(isOpenToSuperiors[type] && user.hasRoleSuperior());
}

/** Who prepares forms for others may send one to himself first. */
export function mayPreview({ currentUserHasPermissionToStartPreview }: FormTemplate): boolean {
  const user = inject(UserService);
  return currentUserHasPermissionToStartPreview && (user.hasRoleAdmin() || user.hasRoleSuperior());
}
