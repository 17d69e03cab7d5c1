/*
 * Sends a name and a password, and turns the outcome into the home page, a refusal kept in the
 * dialog or a notification. Whether it worked is decided by the session that the user service
 * reports afterwards, not by the answer alone. The form surrounds the attempt, and the refusal
 * lives until the next attempt or the next change of the name. The ways to a forgotten password
 * and to registration close this dialog before they open theirs.
 */
import { vlRemoteLogger } from "@/base/log/remote-logger";
import type { RequestFailure } from "@/base/requests/http-client";
import { UserService } from "@/base/session/user.service";
import { VlLocalSettings } from "@/base/storage/vl-local-settings";
import { loginNameField, loginNameForServer } from "@/common/contact/login-name";
import { RegistrationService } from "@/common/registration/registration.service";
import { AuthDataService } from "@/common/sign-in/auth-data.service";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { atLeast, Field, required } from "@/ui/forms/field";
import { Form } from "@/ui/forms/form";
import { DialogController } from "@/ui/modal/dialog";
import { NavigationService } from "@/ui/navigation/navigation.service";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";

/** Begins the answer of a back end that does not know the company. */
const UNKNOWN_TENANT = "message: [VELUND_API_3100] Unsupported context";

/** Signs a member in with an e-mail address or mobile number and a password. */
export class SignInController extends DialogController<object, "cancel"> {
  private readonly auth = inject(AuthDataService);
  private readonly user = inject(UserService);
  private readonly settings = inject(VlLocalSettings);
  private readonly serverErrors = inject(ServerErrorService);
  private readonly notifications = inject(NotificationFactory);
  private readonly navigation = inject(NavigationService);
  private readonly modals = inject(VlModalService);
  private readonly registration = inject(RegistrationService);

  /**
   * Reads `settings` while the fields are being initialised, so it has to stay below that one.
   */
  readonly useremailOrPhoneNumber = loginNameField(this.settings.getLastUsedUseremail(), {
    onChange: () => (this.refusal = undefined),
  });
  readonly password = new Field<string>("", { rules: { required, minlength: atLeast(8) } });

  /**
   * Takes the two field objects themselves and must therefore follow them.
   */
  readonly form = new Form(this.useremailOrPhoneNumber, this.password);

  /** What the back end had against the last attempt. */
  refusal?: { reason: "incorrect" } | { reason: "locked"; minutes?: number };

  override async cancel(): Promise<void> {
    this.closeModal("cancel");
  }

  /**
   * The form does not run the callback while a field breaks its rules. Failures of the request are
   * caught inside, so they reach `refused` and not the caller.
   */
  signInWithEmail(): Promise<void> {
    return this.form.send(async () => {
      this.refusal = undefined;
      try {
        await this.auth.signIn({
          ...loginNameForServer(this.useremailOrPhoneNumber.value),
          password: this.password.value,
          rememberMe: true,
        });
        this.signedIn();
      } catch (error) {
        this.refused(error);
      }
    });
  }

  openForgotpasswordModal(): void {
    this.closeModal("cancel");
    // Passes on the text as it stands in the field, which may be unfinished, so that nobody has to
    // type it again.
    const currentEnteredUseremail = this.useremailOrPhoneNumber.typed;
    void this.modals.showForgotpassword({ currentEnteredUseremail });
  }

  async openRegisterModalUsingCode(): Promise<void> {
    // Asked while this dialog is still open: whoever declines keeps it, with everything typed so
    // far.
    if (!(await this.registration.showExplicitConfirmationPopup())) return;
    this.closeModal("cancel");
    void this.modals.showRegister();
  }

  /**
   * Without a session the dialog stays open with its input, and the name is not remembered.
   */
  private signedIn(): void {
    if (!this.user.signedIn()) {
      vlRemoteLogger.error("SignInController: Missing token in header!");
      void this.notifications.unexpectedError();
      return;
    }
    // Stored only after success, so a mistyped name never replaces the last one that worked. The
    // next dialog starts with it.
    this.settings.setLastUsedUseremail(this.useremailOrPhoneNumber.value);
    this.navigation.navigateToHome();
  }

  /**
   * Status 403 has two meanings, so the check for an unknown company must come before the general
   * 403 branch, which would otherwise report a lock.
   */
  private refused(error: unknown): void {
    const status = this.serverErrors.getStatusCode(error);
    if (status === 401) {
      this.refusal = { reason: "incorrect" };
    } else if (status === 403 && isTenantUnknown(error)) {
      void this.notifications.error(
        "Tenant doesn't exist in this environment",
        "Tenant doesn't exist",
      );
    } else if (status === 403) {
      // May be undefined when the answer gives no duration; the refusal then says "locked" without
      // minutes.
      const minutes = this.serverErrors.getDetailValue<number>(error, "lockedInMinutes");
      this.refusal = { reason: "locked", minutes };
    } else {
      this.serverErrors.report(error, "SignInController: An error occurred");
    }
  }
}

/**
 * Compares only the beginning, because the name of the company follows it, as in "Unsupported
 * context: nowhere". An answer without body or message becomes the text "undefined", which does
 * not match, and so counts as a lock.
 */
function isTenantUnknown(error: unknown): boolean {
  const body = (error as RequestFailure).data as { message?: unknown } | undefined;
  return String(body?.message).startsWith(UNKNOWN_TENANT);
}
