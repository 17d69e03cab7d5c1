import { VlKeyboardService } from "@/base/keyboard/vl-keyboard.service";
import { t, tMarkup } from "@/base/language/texts";
import { UserService } from "@/base/session/user.service";
import { VlLocalSettings } from "@/base/storage/vl-local-settings";
import { AppSystemService } from "@/base/tenant/app-system.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { TenantProperties } from "@/base/tenant/tenant-properties";
import { GroupDataService } from "@/common/groups/group-data.service";
import { ActiveDirectoryService } from "@/common/sign-in/active-directory.service";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import {
  type MultiFactorAuthEntry,
  RegistrationDataService,
  type RegistrationRecord,
} from "./registration-data.service";

/** The profile field that the company asks for beside a code. Empty where it asks for none. */
interface TwoFactorAuthDetails {
  twoFactorAuthRequired?: true;
  twoFactorAuthCustomFieldId?: string;
  /** The name of the field. */
  twoFactorAuthPlaceholder?: string;
}

/** The ways into a company that several screens offer. */
export class RegistrationService {
  private readonly tenant = inject(TenantConfigurationService);
  private readonly modals = inject(VlModalService);
  private readonly popups = inject(VlPopupService);
  private readonly notifications = inject(NotificationFactory);
  private stopWaiting?: () => void;

  /** The sign-in of the public area: the choice of ways in, or the only one that the company has. */
  async handleSignIn(): Promise<void> {
    const { outboundAuthenticationLoginEnabled, appLoginEnabled } =
      this.tenant.getTenantProperties();
    if (outboundAuthenticationLoginEnabled && !appLoginEnabled) {
      return this.signInWithCompanyAccount();
    }
    await this.modals.showSwitchDialog();
    inject(VlKeyboardService).closeKeyboard();
  }

  async signInWithCompanyAccount(): Promise<void> {
    if (!(await this.showExplicitConfirmationPopup())) return;
    await inject(ActiveDirectoryService).startActiveDirectoryOauthFlow();
  }

  /** Asks for consent to the legal documents where the company wants that, and answers whether to go on. */
  async showExplicitConfirmationPopup(): Promise<boolean> {
    const { explicitConfirmationOfLegalDocuments } = await this.knownTenant();
    if (!explicitConfirmationOfLegalDocuments) return true;
    const isConfirmed = await this.popups.confirm(
      t("start.notification.title.explicit_confirmation.tos_and_privacy_policy"),
      tMarkup("start.notification.body.explicit_confirmation.tos_and_privacy_policy"),
      t("common.button.agree"),
    );
    return isConfirmed ?? false;
  }

  getTwoFactorAuthDetails(): TwoFactorAuthDetails {
    const fields = inject(AppSystemService).getUserProfileCustomFields();
    const field = fields.findLast(({ multiFactorAuth }) => multiFactorAuth);
    if (!field) return {};
    return {
      twoFactorAuthRequired: true,
      twoFactorAuthCustomFieldId: field.customFieldId,
      twoFactorAuthPlaceholder: field.customFieldConfigDisplayName,
    };
  }

  /** Opens the registration to which a code belongs. Rejects with the answer of the back end. */
  async confirmCode(
    code: string,
    secondFactor?: MultiFactorAuthEntry,
  ): Promise<RegistrationRecord> {
    const record = await inject(RegistrationDataService).confirmCode(code, secondFactor);
    inject(VlLocalSettings).setLastUsedUseremail(record.username);
    return record;
  }

  /** Follows an invitation into a group, also when it was sent to another address of the person. */
  async confirmCodeForRegisteredUser(
    code: string,
    groupId: string,
    invitedUserId: string,
  ): Promise<void> {
    const user = inject(UserService);
    if (!user.signedIn()) {
      void this.notifications.error(
        t("invitee.notification.error.body.not_signed_in"),
        t("invitee.notification.error.title.not_signed_in"),
      );
      return;
    }
    if (user.getUserId() !== invitedUserId && !(await this.joinGroup(code))) return;
    void inject(NavigationService).navigateToGroup(groupId);
  }

  private async joinGroup(code: string): Promise<boolean> {
    this.notifications.showWithSpinner();
    try {
      await inject(ServerErrorService).told(
        "RegistrationService: Error joining the group",
        inject(GroupDataService).confirmInvitation(code),
        [
          "invitee.notification.error.body.add_to_group_failed",
          "invitee.notification.error.title.add_to_group_failed",
        ],
      );
    } catch {
      return false;
    }
    this.notifications.success();
    return true;
  }

  /** Who asks again while the company is loading takes the place of the first question. */
  private knownTenant(): Promise<TenantProperties> {
    this.stopWaiting?.();
    return new Promise((resolve) => {
      this.stopWaiting = this.tenant.getAndNotifyTenantProperties(resolve);
    });
  }
}
