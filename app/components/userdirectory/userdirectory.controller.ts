/*
 * Connects the user directory page to a UserList, which does the searching, and keeps track of
 * when the button for sending codes is shown. Only a successful advanced search can turn the
 * button on; switching the search mode or inviting somebody turns it off.
 */
import { AppSystemService } from "@/base/tenant/app-system.service";
import { AppInvitationService } from "@/common/registration/app-invitation.service";
import { UserList } from "@/common/users/user-list";
import { Controller } from "@/controller";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";

export class UserDirectoryController extends Controller {
  readonly mayInvite = inject(AppSystemService).mayInvite();
  readonly list = new UserList();
  /** Those who are listed have been looked for because they are still to register. */
  showSendCodeButton = false;

  override beforeEnter(): void {
    this.list.enter();
  }

  override beforeLeave(): void {
    this.list.leave();
  }

  toggleSearchMode(): void {
    this.list.toggleSearchMode();
    this.showSendCodeButton = false;
  }

  async advancedSearch(): Promise<void> {
    // Read before the wait, so the button follows the criteria as they stood when the search
    // began, even if the form changes meanwhile.
    const { state } = this.list.advanced.criteria;
    // A search that reports no success leaves the button as it was.
    if (await this.list.advancedSearch()) {
      this.showSendCodeButton = this.mayInvite && state === "INVITED";
    }
  }

  async inviteUser(): Promise<void> {
    const invited = await inject(AppInvitationService).inviteUser();
    // Without an invited person, the list and the button stay as they are.
    if (!invited) return;
    this.showSendCodeButton = false;
    this.list.showInvited(invited);
  }

  async showInviteesSignUpInstructions(): Promise<void> {
    const invitedUserIds = this.list.result.userIds;
    await inject(VlModalService).showInviteesSignUpInstructions({ invitedUserIds });
  }
}
