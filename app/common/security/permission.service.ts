/*
 * Decides from the restrictions of an item whether its audience is suspiciously small or large,
 * and puts a matching question to the person. Each public method ends in true or false for the
 * caller, who saves only on true. They differ in what happens when nothing is suspicious: some
 * answer true at once, others still ask the ordinary question. All questions go through one
 * private method, which also closes the popup when somebody leaves for the settings.
 */
import type { Wording } from "@/base/language/markup";
import { t, tMarkup } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import type { StoredRestriction } from "@/common/users/restriction";
import { loadUserVisibility } from "@/common/users/user-visibility";
import { inject } from "@/registry";
import { type Popup, VlPopupService } from "@/ui/popup/vl-popup.service";

interface Visibility {
  /** Whoever stands in one of them sees the item. */
  restrictions: readonly StoredRestriction[];
  activeInInternalArea?: boolean;
  activeInPublicArea?: boolean;
}

interface FormVisibility extends Visibility {
  /** Goes to where the restriction is set, instead of saving. */
  openSettings: () => void;
}

/** Asks before something is saved that hardly anybody, or too many, can see. Answers whether to go on. */
export class PermissionService {
  private readonly popups = inject(VlPopupService);

  async showReallySaveDialogWithRestrictionWarning(visibility: Visibility): Promise<boolean> {
    // Nothing suspicious means no popup at all here.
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
    // Here the person is asked in any case; only the wording depends on the restrictions.
    if (!isVeryLimited(visibility)) return this.askToSave();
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
    // The same test as for visibility, but the texts speak of feedback, and without a warning
    // nobody is asked.
    if (!isVeryLimited(visibility)) return true;
    return this.ask(
      t("common.popup.title.feedback_very_limited.campaign_and_survey"),
      tMarkup("common.popup.body.feedback_very_limited.campaign_and_survey"),
      t("common.button.ok_got_it"),
      visibility.openSettings,
    );
  }

  /** Fails when the people can't be counted; nothing may be saved then. */
  async showReallySaveDialogNotRestrictedEnoughWarning(
    limit: number,
    restrictions: readonly StoredRestriction[],
  ): Promise<boolean> {
    const userCount = await this.countUsers(restrictions);
    // The limit itself is still allowed: with a limit of 50, 50 people lead to the ordinary
    // question and 51 to the warning, which names their number.
    if (userCount <= limit) return this.askToSave();
    return this.ask(
      t("common.label.visibility_not_restricted_enough", { userCount }),
      t("common.popup.body.visibility_not_restricted_enough"),
      t("common.button.yes_save_changes"),
    );
  }

  private async countUsers(restrictions: readonly StoredRestriction[]): Promise<number> {
    try {
      // The await has to stand inside the try: a promise returned as it is would fail past the
      // catch, and nothing would be logged.
      return (await loadUserVisibility(restrictions)).length;
    } catch (error) {
      vlRemoteLogger.error("PermissionService: Error loading user visibility", error);
      throw error;
    }
  }

  private askToSave(): Promise<boolean> {
    return this.ask(
      t("common.notification.title.really_save_changes"),
      tMarkup("common.notification.body.really_save_changes"),
      t("common.button.yes_save_changes"),
    );
  }

  private async ask(
    title: string,
    body: Wording,
    okText: string,
    openSettings?: () => void,
  ): Promise<boolean> {
    const popup: Popup<boolean> = this.popups.confirm(title, body, okText, {
      actions: {
        // Runs only on a tap, when `popup` has long been assigned. The popup is closed first, so
        // that it doesn't stay open above the settings; without a callback, closing is all that
        // happens.
        openSettings: () => {
          popup.close();
          openSettings?.();
        },
      },
    });
    // An answer of undefined or null counts as no.
    return Boolean(await popup);
  }
}

/** No group and at most one person. What only the public area shows is seen by everybody there. */
export function isVeryLimited({
  restrictions,
  activeInInternalArea,
  activeInPublicArea,
}: Visibility): boolean {
  // If neither area is given, this doesn't apply and the restrictions decide.
  if (activeInPublicArea && !activeInInternalArea) return false;
  // A set, so that a person named in two restrictions counts once. No restrictions at all give a
  // size of 0, which counts as very limited.
  const users = new Set(restrictions.flatMap((restriction) => restriction?.userIds ?? []));
  // An empty list of groups has length 0 and so doesn't count as a group.
  const hasGroups = restrictions.some((restriction) => restriction?.userGroupIds?.length);
  return !hasGroups && users.size <= 1;
}
