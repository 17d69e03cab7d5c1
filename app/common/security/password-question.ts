import { escapeHtml, Markup } from "@/base/language/markup";
import { t } from "@/base/language/texts";
import { UserService } from "@/base/session/user.service";
import { AuthDataService } from "@/common/sign-in/auth-data.service";
import { sayPasswordRefused } from "@/common/sign-in/password-refusal";
import { UserCacheService } from "@/common/users/user-cache.service";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { type Popup, VlPopupService } from "@/ui/popup/vl-popup.service";

/**
 * What browsers allow only right after a press, such as opening a window. The answered function ends it if the
 * password was wrong.
 */
export type BeginWithPress = () => () => void;

/** Asks the signed-in person for the password of the app. */
export class PasswordQuestion {
  private readonly user = inject(UserService);
  private popup?: Popup<string>;

  /** Asks until the password is right, or until nobody wants to give it. */
  async isAnswered(begin?: BeginWithPress): Promise<boolean> {
    while (this.user.signedIn()) {
      this.popup = this.open();
      const password = await this.popup;
      if (!password) return false;
      const end = begin?.();
      try {
        await this.check(password);
        return true;
      } catch (error) {
        end?.();
        await sayPasswordRefused(error, { level: "lock" });
      }
    }
    return false;
  }

  close(): void {
    this.popup?.close();
  }

  private open(): Popup<string> {
    const after = toLinks({
      forgotPassword: t("common.button.forgot_password"),
      signOut: t("common.button.sign_out"),
    });
    return inject(VlPopupService).showWithInputField(
      t("security.notification.title.unlock_with_app_password"),
      t("security.notification.body.unlock_with_app_password"),
      t("common.button.unlock"),
      { type: "password", label: t("common.label.password"), after },
      {
        level: "lock",
        actions: {
          forgotPassword: () => void this.replacePassword(),
          signOut: () => void this.user.signOut(),
        },
      },
    );
  }

  /** Only the back end knows the password: signing in again is the check. */
  private async check(password: string): Promise<void> {
    const { user } = await inject(UserCacheService).getCurrentUser();
    const { email: username, mobilePhoneNumber } = user;
    const data = { username, mobilePhoneNumber, password, rememberMe: true };
    await inject(AuthDataService).signIn(data);
  }

  private async replacePassword(): Promise<void> {
    const person = await inject(UserCacheService)
      .getCurrentUser()
      .catch(() => undefined);
    // Not everybody has an address to sign in with.
    const name = person?.user.username || person?.user.mobilePhoneNumber;
    await this.user.signOut({ keepsCompanyAccount: true });
    await inject(VlModalService).showForgotpassword({
      currentEnteredUseremail: name,
      sendImmediately: Boolean(name),
    });
  }
}

/** A line of links, by the names of their actions. */
function toLinks(texts: Record<string, string>): Markup {
  const links = Object.entries(texts).map(
    ([action, text]) => `<a href="#" data-action="${action}">${escapeHtml(text)}</a>`,
  );
  return new Markup(links.join(" · "));
}
