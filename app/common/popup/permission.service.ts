import type { Markup } from "@/common/language/markup";
import { t, tMarkup } from "@/common/language/texts";
import { inject } from "@/registry";
import { type Popup, VlPopupService } from "./vl-popup.service";

/** The people and groups of people who may do something. */
export interface Restriction {
  userIds?: string[];
  userGroupIds?: string[];
}

interface Visibility {
  /** Whoever stands in one of them sees the item. */
  restrictions: (Restriction | undefined)[];
  activeInInternalArea?: boolean;
  activeInPublicArea?: boolean;
}

interface FormVisibility extends Visibility {
  /** Goes to where the restriction is set, instead of saving. */
  openSettings: () => void;
}

/** Asks before something is saved that hardly anybody can see. Answers whether to go on. */
export class PermissionService {
  private readonly popups = inject(VlPopupService);

  async showReallySaveDialogWithRestrictionWarning(visibility: Visibility): Promise<boolean> {
    if (!isVeryLimited(visibility)) return true;
    return this.ask(
      t("common.label.visibility_very_limited"),
      t("common.popup.body.visibility_very_limited"),
      t("common.button.yes_save_changes"),
    );
  }

  async showReallySaveDialogWithRestrictionWarningFormCampaignSurvey(
    visibility: FormVisibility,
  ): Promise<boolean> {
    if (!isVeryLimited(visibility)) {
      return this.ask(
        t("common.notification.title.really_save_changes"),
        tMarkup("common.notification.body.really_save_changes"),
        t("common.button.yes_save_changes"),
      );
    }
    return this.ask(
      t("common.label.visibility_very_limited"),
      tMarkup("common.popup.body.visibility_very_limited.form_campaign_survey"),
      t("common.button.yes_save_changes"),
      visibility.openSettings,
    );
  }

  async showReallySaveDialogWithFeedbackRestrictionWarningSurveyCampaign(
    visibility: FormVisibility,
  ): Promise<boolean> {
    if (!isVeryLimited(visibility)) return true;
    return this.ask(
      t("common.popup.title.feedback_very_limited.campaign_and_survey"),
      tMarkup("common.popup.body.feedback_very_limited.campaign_and_survey"),
      t("common.button.ok_got_it"),
      visibility.openSettings,
    );
  }

  private async ask(
    title: string,
    body: string | Markup,
    okText: string,
    openSettings?: () => void,
  ): Promise<boolean> {
    const popup: Popup<boolean> = this.popups.confirm(title, body, okText, {
      actions: {
        openSettings: () => {
          popup.close();
          openSettings?.();
        },
      },
    });
    return Boolean(await popup);
  }
}

/** No group and at most one person. What only the public area shows is seen by everybody there. */
function isVeryLimited({ restrictions, activeInInternalArea, activeInPublicArea }: Visibility) {
  if (activeInPublicArea && !activeInInternalArea) return false;
  const users = new Set(restrictions.flatMap((restriction) => restriction?.userIds ?? []));
  const hasGroups = restrictions.some((restriction) => restriction?.userGroupIds?.length);
  return !hasGroups && users.size <= 1;
}
