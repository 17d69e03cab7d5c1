/*
 * Answers whether the signed-in person may design templates of a type, by a setting for each type,
 * or preview one.
 */
import { UserService } from "@/base/session/user.service";
import { AppSystemService } from "@/base/tenant/app-system.service";
import { inject } from "@/registry";
import type { FormTemplate, FormType } from "./form";

const SETTINGS = {
  form: "createFormTemplateSuperiorEnabled",
  campaign: "createCampaignTemplateSuperiorEnabled",
  survey: "createSurveyTemplateSuperiorEnabled",
} as const;

export const mayDesign = (type: FormType) => inject(AppSystemService).mayManage(SETTINGS[type]);

/** Who prepares forms for others may send one to himself first. */
export function mayPreview({ currentUserHasPermissionToStartPreview }: FormTemplate): boolean {
  // Both have to hold. Without the permission on the template, the role is not asked for.
  return currentUserHasPermissionToStartPreview && inject(UserService).hasRoleAdminOrSuperior();
}
