import { t, tMarkup } from "@/common/language/texts";
import { vlRemoteLogger } from "@/common/log/remote-logger";
import { NotificationFactory } from "@/common/notification/notification.factory";
import { VlPopupService } from "@/common/popup/vl-popup.service";
import { TenantConfigurationService } from "@/common/tenant/tenant-configuration.service";
import type { TenantProperties } from "@/common/tenant/tenant-properties";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";

/** The ways into a company that several screens offer. */
export class RegistrationService {
  private readonly tenant = inject(TenantConfigurationService);
  private readonly modals = inject(VlModalService);
  private readonly popups = inject(VlPopupService);
  private readonly notifications = inject(NotificationFactory);

  /** The sign-in of the public area: the choice of ways in, or the only one that the company has. */
  async handleSignIn(): Promise<void> {
    const { outboundAuthenticationLoginEnabled, appLoginEnabled } =
      this.tenant.getTenantProperties();
    if (outboundAuthenticationLoginEnabled && !appLoginEnabled) {
      return this.signInWithCompanyAccount();
    }
    try {
      await this.modals.showSwitchDialog({ modalId: "modal-switch-dialog" });
    } catch (error) {
      vlRemoteLogger.error("RegistrationService: Close sign in with error", error);
      void this.notifications.unexpectedError();
    }
  }

  /** The sign-in at the company's identity provider is not there yet, and says so. */
  async signInWithCompanyAccount(): Promise<void> {
    if (!(await this.showExplicitConfirmationPopup())) return;
    void this.notifications.error(t("notthereyet.body"), t("notthereyet.title"));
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

  private knownTenant(): Promise<TenantProperties> {
    return new Promise((resolve) =>
      this.tenant.getAndNotifyTenantProperties("register-service", resolve, true),
    );
  }
}
