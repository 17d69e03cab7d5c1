import { t } from "@/base/language/texts";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { VlLocalSettings } from "@/base/storage/local-settings.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { LoginLabels } from "@/base/tenant/tenant-properties";
import { RegistrationService } from "@/common/registration/registration.service";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";
import { untilClosed } from "@/ui/modal/until-closed";
import { NotificationFactory } from "@/ui/notification/notification.factory";

/** Every way into a company: on its landing page, and in the dialog that the public area opens. */
export class SwitchController extends DialogController {
  private readonly tenant = inject(TenantConfigurationService);
  private readonly language = inject(VlLanguageService);
  private readonly registration = inject(RegistrationService);
  protected readonly settings = inject(VlLocalSettings);
  protected readonly modals = inject(VlModalService);
  protected readonly notifications = inject(NotificationFactory);

  /** The company account comes first, until somebody asks for the other ways. */
  showCompanyLoginSwitch = false;

  constructor(parameters: object, closeModal: () => void) {
    super(parameters, closeModal);
    this.untilEnd(
      this.tenant.getAndNotifyTenantProperties(({ outboundAuthenticationLoginEnabled }) => {
        this.showCompanyLoginSwitch = Boolean(outboundAuthenticationLoginEnabled);
      }),
    );
  }

  get tenantTitle(): string | undefined {
    return this.tenant.getTenantProperties().title;
  }

  get registerLabel(): string {
    return this.tenant.getTenantProperties().registrationWithEmailAllowed
      ? t("common.button.create_account")
      : t("common.button.signup_using_code");
  }

  get outboundLoginLabel(): string {
    return (
      this.loginLabel("outboundLoginLabel") ?? t("active-directory.default.outboundLoginLabel")
    );
  }

  get defaultLoginLabel(): string {
    return this.loginLabel("defaultLoginLabel") ?? t("active-directory.default.defaultLoginLabel");
  }

  async openSigninModal(): Promise<void> {
    await this.untilClosed("login", this.modals.showSignin({ modalId: "modal-signin" }));
    this.closeModal();
  }

  async openRegisterModal(): Promise<void> {
    if (!(await this.registration.showExplicitConfirmationPopup())) return;
    await this.untilClosed("register", this.modals.showRegister({ modalId: "modal-register" }));
    this.closeModal();
  }

  async openRequestCodeModal(): Promise<void> {
    const dialog = this.modals.showRequestCode({ modalId: "modal-request-code" });
    await this.untilClosed("request code", dialog);
    this.closeModal();
  }

  async openForgotpasswordModal(): Promise<void> {
    this.closeModal();
    const currentEnteredUseremail = this.settings.getLastUsedUseremail();
    const parameters = { currentEnteredUseremail, modalId: "modal-forgotpassword" };
    await this.untilClosed("forgot password", this.modals.showForgotpassword(parameters));
  }

  signInWithCompanyAccount(): void {
    void this.registration.signInWithCompanyAccount();
  }

  protected async untilClosed(name: string, dialog: Promise<unknown>): Promise<void> {
    await untilClosed(dialog, `SwitchController: Close ${name} modal with error`);
  }

  private loginLabel(label: keyof LoginLabels): string | undefined {
    const { outboundAuthenticationLanguages } = this.tenant.getTenantProperties();
    return this.language.getLanguageContentViaContainerAndSubElement(
      outboundAuthenticationLanguages,
      undefined,
      label,
    );
  }
}
