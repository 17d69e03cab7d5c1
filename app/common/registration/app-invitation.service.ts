import { t } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { UserCacheService } from "@/common/users/user-cache.service";
import type { UserWrapper } from "@/common/users/user-wrapper";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { type Invitee, RegistrationDataService } from "./registration-data.service";
import type { CodeOfInvitee } from "./sign-up-guide";

/** Brings somebody new into the company's app. */
export class AppInvitationService {
  private readonly modals = inject(VlModalService);
  private readonly notifications = inject(NotificationFactory);

  /**
   * Asks whom to invite, and shows the code for it. Resolves with the new person, and without value
   * when nobody was invited.
   */
  async inviteUser(): Promise<UserWrapper | undefined> {
    const invited = await this.modals.showInviteeEditDetails();
    if (!invited) return undefined;
    const userId = invited.userWrapper.user.id;
    const { code } = invited;
    return (await this.modals.showInviteeSignUpInstructions({ userId, code })) ?? undefined;
  }

  /** Answers the new person with the code. When that fails, it says why. */
  async invite(invitee: Invitee): Promise<CodeOfInvitee | undefined> {
    this.notifications.showWithSpinner();
    try {
      const { userId, code } = await inject(RegistrationDataService).createAppInvitation(invitee);
      if (!userId) {
        vlRemoteLogger.error("AppInvitationService: Invited user has no user id");
        void this.notifications.unexpectedError();
        return undefined;
      }
      const userWrapper = await inject(UserCacheService).getUser(userId);
      this.notifications.success();
      return { userWrapper, code };
    } catch (error) {
      this.notifications.hide();
      if (inject(ServerErrorService).handleError(error)) return undefined;
      vlRemoteLogger.error("AppInvitationService: Error inviting the user", error);
      void this.notifications.error(
        t("userdirectory.notification.body.invite_user_error"),
        t("userdirectory.notification.title.invite_user_error"),
      );
      return undefined;
    }
  }
}
