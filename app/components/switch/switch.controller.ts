/*
 * Offers the ways into a company and passes each on to a dialog or to the registration service.
 * Title and labels are read from the tenant properties on access, while the company account switch
 * follows a subscription. Most choices wait for their dialog and then close this one; the
 * forgotten password closes this one first.
 */
import { t } from "@/base/language/texts";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { VlLocalSettings } from "@/base/storage/vl-local-settings";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import type { LoginLabels } from "@/base/tenant/tenant-properties";
import { RegistrationService } from "@/common/registration/registration.service";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { DialogController } from "@/ui/modal/dialog";

/** Every way into a company: on its landing page, and in the dialog that the public area opens. */
export class SwitchController extends DialogController {
  private readonly tenant = inject(TenantConfigurationService);
  private readonly language = inject(VlLanguageService);
  private readonly registration = inject(RegistrationService);
  /**
   * Shared with the landing page, which uses it and `modals` for its walkthrough.
   */
  protected readonly settings = inject(VlLocalSettings);
  protected readonly modals = inject(VlModalService);

  /** The company account comes first, until somebody asks for the other ways. */
  showCompanyLoginSwitch = false;

  constructor(parameters: object, closeModal: () => void) {
    super(parameters, closeModal);
    // Subscribes after the field initialisers have run, so a value that is announced at once is
    // not overwritten by the initial `false`.
    this.untilEnd(
      this.tenant.getAndNotifyTenantProperties(({ outboundAuthenticationLoginEnabled }) => {
        this.showCompanyLoginSwitch = Boolean(outboundAuthenticationLoginEnabled);
      }),
    );
  }

  get tenantTitle(): string | undefined {
    return this.tenant.getTenantProperties().title;
  }

  /**
   * Where the company does not explicitly allow registration by e-mail, the button speaks of a
   * code.
   */
  get registerLabel(): string {
    return this.tenant.getTenantProperties().registrationWithEmailAllowed
      ? t("common.button.create_account")
      : t("common.button.signup_using_code");
  }

  /**
   * Only a missing label falls back to the default text; `??` keeps an empty one.
   */
  get outboundLoginLabel(): string {
    return (
      this.loginLabel("outboundLoginLabel") ?? t("active-directory.default.outboundLoginLabel")
    );
  }

  get defaultLoginLabel(): string {
    return this.loginLabel("defaultLoginLabel") ?? t("active-directory.default.defaultLoginLabel");
  }

  async openSigninModal(): Promise<void> {
    await this.modals.showSignin();
    this.closeModal();
  }

  async openRegisterModal(): Promise<void> {
    // Declining ends it here, and this dialog stays open for another choice.
    if (!(await this.registration.showExplicitConfirmationPopup())) return;
    await this.modals.showRegister();
    this.closeModal();
  }

  async openRequestCodeModal(): Promise<void> {
    await this.modals.showRequestCode();
    this.closeModal();
  }

  async openForgotpasswordModal(): Promise<void> {
    this.closeModal();
    // There is no name field here, so the name of the last successful sign-in is offered.
    const currentEnteredUseremail = this.settings.getLastUsedUseremail();
    await this.modals.showForgotpassword({ currentEnteredUseremail });
  }

  signInWithCompanyAccount(): void {
    void this.registration.signInWithCompanyAccount();
  }

  /**
   * Looks the label up in the texts that the company supplies by language. Undefined means that it
   * has none, which is what the getters rely on for their defaults.
   */
  private loginLabel(label: keyof LoginLabels): string | undefined {
    const { outboundAuthenticationLanguages } = this.tenant.getTenantProperties();
    return this.language.getLanguageContentViaContainerAndSubElement(
      outboundAuthenticationLanguages,
      undefined,
      label,
    );
  }
}
