/*
 * Takes an invitation from the question whom to invite to the sign-up code that the new person
 * needs. `inviteUser` opens one dialog after the other and passes the id and code from the first
 * to the second. `invite` does the request with its notifications, and turns a failure into
 * undefined, so callers need no catch of their own. Its request goes through `createOnce`, so that
 * repeating an invitation whose answer got lost finds the person already stored.
 */
import { t } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { createOnce } from "@/base/requests/create-once";
import type { User } from "@/common/users/user";
import { UserCacheService } from "@/common/users/user-cache.service";
import { UserDataService } from "@/common/users/user-data.service";
import type { UserWrapper } from "@/common/users/user-wrapper";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { type Invitee, RegistrationDataService } from "./registration-data.service";

const MOST_NAMESAKES = 500;

export interface Invited {
  id: string;
  /** The sign-up code, unless the answer with it got lost. */
  code?: string;
}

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
    const { id: userId, code } = invited;
    // Leaving this second dialog gives null, which becomes undefined, although the person has been
    // invited by then.
    return (await this.modals.showInviteeSignUpInstructions({ userId, code })) ?? undefined;
  }

  /** Answers the new person. When that fails, it says why. */
  async invite(invitee: Invitee): Promise<Invited | undefined> {
    this.notifications.showWithSpinner();
    try {
      const invited = await this.create(invitee);
      // An answer without id is of no use to the dialogs, so it counts as a failure even though
      // the request went through.
      if (!invited.id) {
        vlRemoteLogger.error("AppInvitationService: Invited user has no user id");
        void this.notifications.unexpectedError();
        return undefined;
      }
      await inject(UserCacheService).getUser(invited.id);
      this.notifications.success();
      return invited;
    } catch (error) {
      // The spinner goes first, since an error that `handleError` deals with gets no further
      // notification here.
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

  private create(invitee: Invitee): Promise<Invited> {
    const { lastname } = invitee;
    return createOnce<User, Invited>({
      place: "invitations",
      wanted: invitee,
      id: "id",
      known: Object.values(inject(UserCacheService).plainUsers).map(({ user }) => user),
      // Several people may share a last name, so this only narrows the search to those still
      // invited; the comparison with the whole `invitee` is left to `createOnce`.
      load: async () => {
        const invited = { state: "INVITED", lastname } as const;
        return (await inject(UserDataService).searchAdvancedForUsers(invited, MOST_NAMESAKES))
          .users;
      },
      create: async () => {
        const { userId, code } = await inject(RegistrationDataService).createAppInvitation(invitee);
        return { id: userId, code };
      },
    });
  }
}
