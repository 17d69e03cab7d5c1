/*
 * Leads a person through registration as a small state machine over `stage`, with one form for
 * each kind of input. Both code forms end in `confirm`, which hands success to `confirmed` and
 * failure to `refused`. A confirmed registration without address or number moves to "address", and
 * `submitAddress` moves on to "sent code"; one that has either closes the dialog and opens the
 * profile. `registration` carries the id from the confirmed code to the address request, and
 * `confirmedCode` keeps that code from being used a second time.
 */
import { appEvents } from "@/base/events/app-events";
import { t } from "@/base/language/texts";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { appRouter } from "@/base/router/app-router";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { emailInWhitelist } from "@/common/contact/contact-rules";
import { loginNameField, loginNameForServer } from "@/common/contact/login-name";
import { codeField } from "@/common/registration/code-field";
import {
  reportUncheckedCode,
  sayCodeIsWrong,
  sayRegistrationIsCompleted,
} from "@/common/registration/code-refusals";
import {
  type MultiFactorAuthEntry,
  RegistrationDataService,
  type RegistrationRecord,
} from "@/common/registration/registration-data.service";
import { RegistrationService } from "@/common/registration/registration.service";
import { UserDataService } from "@/common/users/user-data.service";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { Field, required } from "@/ui/forms/field";
import { Form } from "@/ui/forms/form";
import { DialogController } from "@/ui/modal/dialog";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";

/**
 * Both may be left out. If both are given, the code decides the first stage.
 */
export interface RegisterParameters {
  /** A code to fill in. */
  optionalCode?: string;
  /** A registration whose code is confirmed, but which has neither an address nor a number yet. */
  optionalRegistrationInfo?: RegistrationRecord;
}

const NAME = "RegisterstartController";

/**
 * Where a person becomes a member: with the code of an invitation, or with an address or number and
 * the code that is sent there. An invitation that names neither leads through both.
 */
export class RegisterstartController extends DialogController<RegisterParameters, "cancel"> {
  private readonly registrations = inject(RegistrationService);
  private readonly data = inject(RegistrationDataService);
  private readonly serverErrors = inject(ServerErrorService);
  private readonly notifications = inject(NotificationFactory);
  private readonly modals = inject(VlModalService);
  /**
   * Read once, so changes to the tenant do not reach an open dialog. The initialisers below run in
   * order and depend on this one.
   */
  private readonly tenant = inject(TenantConfigurationService).getTenantProperties();

  readonly mayUseEmail = Boolean(this.tenant.registrationWithEmailAllowed);
  readonly mayUsePhone = Boolean(this.tenant.smsSelfRegistrationEnabled);
  private readonly secondFactor = this.registrations.getTwoFactorAuthDetails();
  /** The name of what the company asks for beside a code. */
  readonly secondFactorName = this.secondFactor.twoFactorAuthPlaceholder;

  /** What the person is asked for; in the end, for the code that was sent. */
  stage: "choice" | "code" | "address" | "sent code" = this.firstStage();
  /**
   * Replaced after each confirmed code. It stays undefined for somebody who starts with an
   * address.
   */
  registration = this.parameters.optionalRegistrationInfo;
  /**
   * The last code that the server accepted; undefined until then, so the first code cannot count
   * as a repeat.
   */
  private confirmedCode?: string;
  isSentToPhone = false;
  /**
   * Marks the input that the server turned down. It goes when one of the fields with
   * `forgetRefusal` changes, or when a code is sent again.
   */
  refusal?: "code" | "second factor" | "address";

  /**
   * Has to stand above the fields, whose initialisers pass it on. As an arrow function it keeps
   * `this` when a field calls it.
   */
  private readonly forgetRefusal = () => (this.refusal = undefined);

  readonly code = codeField(this.parameters.optionalCode, this.forgetRefusal);
  readonly twoFactorAuthentication = new Field<string>("", {
    rules: { required },
    onChange: this.forgetRefusal,
  });
  /**
   * Where the company takes no numbers, the field accepts email addresses only. The whitelist is a
   * further rule on top.
   */
  readonly useremailOrPhoneNumber = loginNameField("", {
    isEmailOnly: !this.mayUsePhone,
    rules: { whitelist: emailInWhitelist },
    onChange: this.forgetRefusal,
  });
  /**
   * Needs no `forgetRefusal`: at the stage "sent code", failures are told as notifications and
   * leave `refusal` unset.
   */
  readonly registrationCode = codeField();

  /**
   * The second factor joins the form only where it is required. Elsewhere it may stay empty, but a
   * value that is typed still goes along through `secondFactorEntry`.
   */
  readonly codeForm = this.secondFactor.twoFactorAuthRequired
    ? new Form(this.code, this.twoFactorAuthentication)
    : new Form(this.code);
  readonly addressForm = new Form(this.useremailOrPhoneNumber);
  readonly sentCodeForm = new Form(this.registrationCode);

  constructor(parameters: RegisterParameters, closeModal: (result?: "cancel") => void) {
    super(parameters, closeModal);
    // The dialog from which the person came has done its part. This one does not listen yet.
    appEvents.emit("close-all-modals");
  }

  /**
   * The result "cancel" tells giving up from the other ways out, which close without a result.
   */
  override async cancel(): Promise<void> {
    this.closeModal("cancel");
  }

  submitCode(): Promise<void> {
    return this.codeForm.send(() => this.confirm(this.code.value));
  }

  submitReceivedCode(): Promise<void> {
    return this.sentCodeForm.send(() => this.confirm(this.registrationCode.value));
  }

  /** Has a code sent to the address or number. */
  submitAddress(): Promise<void> {
    return this.addressForm.send(async () => {
      const name = loginNameForServer(this.useremailOrPhoneNumber.value);
      try {
        // The id ties the address to the invitation that was confirmed before, such as "r1";
        // without an invitation it is undefined.
        await this.data.createRegistration({
          ...name,
          registrationId: this.registration?.id,
          language: inject(VlLanguageService).getLanguage(),
        });
        // Set after the request has succeeded, so a failure leaves the person at the same stage
        // with the input in place.
        this.isSentToPhone = Boolean(name.mobilePhoneNumber);
        this.stage = "sent code";
      } catch (error) {
        // A conflict means that the address or number is in use, which is shown at the field;
        // other failures go to the general report.
        if (this.serverErrors.conflict(error)) this.refusal = "address";
        else this.serverErrors.report(error, `${NAME}: Error creating registration`);
      }
    });
  }

  openRequestCode(): void {
    this.closeModal();
    void this.modals.showRequestCode();
  }

  /**
   * Runs as the initialiser of `stage`, so it may use only fields declared above it, such as
   * `mayUseEmail`.
   */
  private firstStage() {
    const { optionalCode, optionalRegistrationInfo } = this.parameters;
    if (optionalCode) return "code";
    if (optionalRegistrationInfo) return "address";
    return this.mayUseEmail ? "choice" : "code";
  }

  private async confirm(code: string): Promise<void> {
    // After an invitation, the code asked for is the one sent to the address. Entering the
    // invitation's code again would confirm nothing new, so it is answered here without a request.
    if (code === this.confirmedCode) {
      void this.notifications.error(
        t("register.notification.body.registration_old_code_used"),
        t("register.notification.title.registration_old_code_used"),
      );
      return;
    }
    this.refusal = undefined;
    try {
      // `confirmed` runs inside the try, so an error thrown there would end up in `refused` too.
      this.confirmed(code, await this.registrations.confirmCode(code, this.secondFactorEntry));
    } catch (error) {
      await this.refused(code, error);
    }
  }

  /**
   * Needs both a configured field and a typed value, as in `{ customFieldId: "6", value: "10007"
   * }`; if either is missing, no entry is passed.
   */
  private get secondFactorEntry(): MultiFactorAuthEntry | undefined {
    const { twoFactorAuthCustomFieldId: customFieldId } = this.secondFactor;
    const { value } = this.twoFactorAuthentication;
    return customFieldId && value ? { customFieldId, value } : undefined;
  }

  private confirmed(code: string, registration: RegistrationRecord): void {
    this.confirmedCode = code;
    this.registration = registration;
    // One of the two is enough to go on to the profile.
    if (!registration.emailExists && !registration.mobilePhoneNumberExists) {
      this.stage = "address";
      return;
    }
    this.closeModal();
    void this.modals.showRegisterFinishProfile({ registrationDetails: registration });
  }

  /**
   * A 404 may still be a code for a new password, so that is tried before the code is called
   * wrong. A 409 means a completed registration and leads to the start page. A 401 points to the
   * second factor only at the stage "code" and if the company has a name for it; otherwise it is
   * reported like any other failure.
   */
  private async refused(code: string, error: unknown): Promise<void> {
    const status = this.serverErrors.getStatusCode(error);
    if (status === 404) {
      await this.tryAsPasswordCode(code);
    } else if (status === 409) {
      sayRegistrationIsCompleted();
      void appRouter.push("/");
    } else if (status === 401 && this.stage === "code" && this.secondFactorName) {
      this.refusal = "second factor";
    } else {
      reportUncheckedCode(error, `${NAME}: Unexpected error confirming code`);
    }
  }

  /** People who have forgotten their password come here too with the code that they were sent. */
  private async tryAsPasswordCode(code: string): Promise<void> {
    try {
      const confirmationId = await inject(UserDataService).checkNewPasswordCode(code);
      const outcome = await this.modals.showForgotpasswordFinish({ confirmationId });
      // With any other outcome this dialog stays open, with the typed code still in it.
      if (outcome === "saved") this.closeModal();
    } catch (error) {
      // Both 409 and 404 count as a wrong code. Anything else, such as a service that cannot be
      // reached, says nothing about the code and is reported as an error.
      const isWrong = this.serverErrors.conflict(error) || this.serverErrors.notFound(error);
      if (!isWrong)
        this.serverErrors.report(error, `${NAME}: Error checking a code for a new password`);
      else if (this.stage === "code") this.refusal = "code";
      else sayCodeIsWrong();
    }
  }
}
