/*
 * Leads from a name to a code and on to the dialog for the new password. The stage decides what is
 * asked for: requests move it to "sent code", or back to "name" when they fail. Each of the two
 * steps has its own form, and both send through UserDataService. The request can also start by
 * itself when the dialog opens.
 */
import { loginNameField, loginNameForServer } from "@/common/contact/login-name";
import { VlPhoneNumberService } from "@/common/contact/vl-phone-number.service";
import { codeField } from "@/common/registration/code-field";
import { sayCodeIsWrong } from "@/common/registration/code-refusals";
import { UserDataService } from "@/common/users/user-data.service";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { Form } from "@/ui/forms/form";
import { DialogController } from "@/ui/modal/dialog";
import { ServerErrorService } from "@/ui/notification/server-error.service";

const NAME = "ForgotpasswordStartController";

interface ForgotpasswordParameters {
  /** The address or number to fill in. */
  currentEnteredUseremail?: string;
  /** Has the code sent at once. */
  sendImmediately?: boolean;
}

/** Has a code sent to somebody who needs a new password, and takes it. */
export class ForgotpasswordStartController extends DialogController<
  ForgotpasswordParameters,
  "cancel"
> {
  private readonly data = inject(UserDataService);
  private readonly serverErrors = inject(ServerErrorService);
  private readonly modals = inject(VlModalService);

  /**
   * Field initialisers run in order after the super call, so parameters can be read here and stage
   * can build on this value.
   */
  readonly isSentAtOnce = Boolean(this.parameters.sendImmediately);
  /** What the person is asked for: a code that was just sent, or one from earlier. */
  stage: "name" | "sent code" | "earlier code" = this.isSentAtOnce ? "sent code" : "name";
  isPhoneNumber = false;
  isUnknown = false;

  /**
   * Changing the name withdraws the remark that it is unknown, which held for the old one.
   */
  readonly useremailOrPhoneNumber = loginNameField(this.parameters.currentEnteredUseremail, {
    onChange: () => (this.isUnknown = false),
  });
  readonly confirmationCode = codeField();
  readonly nameForm = new Form(this.useremailOrPhoneNumber);
  readonly codeForm = new Form(this.confirmationCode);

  constructor(parameters: ForgotpasswordParameters, closeModal: (result?: "cancel") => void) {
    super(parameters, closeModal);
    // Stands in the constructor's body because the request reads fields that have to be
    // initialised first.
    if (this.isSentAtOnce) void this.requestAtOnce();
  }

  override async cancel(): Promise<void> {
    this.closeModal("cancel");
  }

  requestCode(): Promise<void> {
    return this.nameForm.send(() => this.request());
  }

  checkCode(): Promise<void> {
    return this.codeForm.send(async () => {
      try {
        const confirmationId = await this.data.checkNewPasswordCode(this.confirmationCode.value);
        // Awaited within the form's sending, which therefore lasts until the dialog for the new
        // password has closed.
        await this.choosePassword(confirmationId);
      } catch (error) {
        if (this.serverErrors.conflict(error)) sayCodeIsWrong();
        else this.serverErrors.report(error, `${NAME}: Error checking the code`);
      }
    });
  }

  openSignin(): void {
    this.closeModal("cancel");
    void this.modals.showSignin();
  }

  /** The app has asked, for somebody whom it knows. The code can be entered before the answer is there. */
  private async requestAtOnce(): Promise<void> {
    // The phone number data has to be there before request turns the entry into an address or a
    // number.
    await inject(VlPhoneNumberService).load();
    await this.request(true);
  }

  private async request(inAppPassword?: true): Promise<void> {
    const name = loginNameForServer(this.useremailOrPhoneNumber.value);
    // Set before the request, so that it is right even if that fails.
    this.isPhoneNumber = Boolean(name.mobilePhoneNumber);
    try {
      await this.data.requestNewPassword(name, inAppPassword);
      this.stage = "sent code";
    } catch (error) {
      // Takes back the "sent code" that was shown in advance when the app asked at once; otherwise
      // somebody would wait for a code that never comes.
      this.stage = "name";
      if (this.serverErrors.notFound(error)) this.isUnknown = true;
      else this.serverErrors.report(error, `${NAME}: Error asking for a code`);
    }
  }

  private async choosePassword(confirmationId: string): Promise<void> {
    // Waits until that dialog is closed, whatever its result, and only then closes this one.
    await this.modals.showForgotpasswordFinish({ confirmationId });
    this.closeModal();
  }
}
