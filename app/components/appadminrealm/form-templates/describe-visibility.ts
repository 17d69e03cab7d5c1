/*
 * Puts into words who can find a form template. A draft is just called a draft; a published
 * template gets its areas and the number of its users and groups, with a warning if hardly anybody
 * is meant.
 */
import { t } from "@/base/language/texts";
import type { FormTemplate } from "@/common/forms/form";

interface Visibility {
  text: string;
  /** It is published, and nobody finds it. */
  isDisabled?: boolean;
  warning?: string;
}

/** Who finds a template, and where. */
export function describeVisibility(template: FormTemplate): Visibility {
  const { published, selectRestriction } = template;
  if (!published) return { text: t("common.label.draft") };
  const { multiple, activeInInternalArea, activeInPublicArea } = template.config;
  const userCount = selectRestriction?.userIds?.length ?? 0;
  const userGroupCount = selectRestriction?.userGroupIds?.length ?? 0;
  const people = t("common.label.visibility_user_and_user_groups", { userCount, userGroupCount });
  const isOnlyPublic = activeInPublicArea && !activeInInternalArea;
  // One user without a group is limited, two users or one group are not. A template that is active
  // in the public area alone gets no warning, whatever the counts.
  const isLimited = userCount <= 1 && userGroupCount === 0 && !isOnlyPublic;
  // With multiple set, the areas play no part: the text says published and isDisabled is false.
  return {
    text: `${multiple ? t("common.label.published") : describeAreas(template)} · ${people}`,
    isDisabled: !multiple && !activeInInternalArea && !activeInPublicArea,
    warning: isLimited ? t("common.label.visibility_very_limited") : undefined,
  };
}

function describeAreas({ config }: FormTemplate): string {
  const { activeInInternalArea, activeInPublicArea } = config;
  if (activeInInternalArea && activeInPublicArea) {
    return t("common.label.public_and_internal_enabled");
  }
  if (activeInInternalArea) return t("common.label.internal_enabled");
  return activeInPublicArea ? t("common.label.public_enabled") : t("common.label.disabled");
}
