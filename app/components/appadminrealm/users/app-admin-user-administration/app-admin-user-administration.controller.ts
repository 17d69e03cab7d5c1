/*
 * Backs an administration page for the people of a tenant. One UserList holds search, mode and
 * result, while the controller holds how many of the found ids are drawn, so a call that starts a
 * new search goes through here to set that number back before or after the list is told.
 * Invitations, the export, the menu of a person and the picture upload are handed to services that
 * are looked up when they are needed. The list has to be entered and left together with the page.
 */
import {
  mdiAccountOutline,
  mdiCameraOutline,
  mdiPencilOutline,
  mdiSend,
} from "@quasar/extras/mdi-v7";
import { t } from "@/base/language/texts";
import { pickSquarePicture } from "@/common/files/pick-picture";
import { UploadService } from "@/common/files/upload.service";
import { ImageUrlService } from "@/common/images/image-url.service";
import { AppInvitationService } from "@/common/registration/app-invitation.service";
import { openUserProfile } from "@/common/users/open-user-profile";
import { ProfileEditsService } from "@/common/users/profile-edits.service";
import { UserList } from "@/common/users/user-list";
import { UserSearchService } from "@/common/users/user-search.service";
import type { UserWrapper } from "@/common/users/user-wrapper";
import { Controller } from "@/controller";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { VlActionSheetService } from "@/ui/action-sheet/vl-action-sheet.service";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { UserExportService } from "../user-export/user-export.service";

const NAME = "AppAdminUserAdministrationController";
const FIRST_ROWS = 30;
const MORE_ROWS = 10;

/** Finds the people of the company, and looks after their accounts. */
export class AppAdminUserAdministrationController extends Controller {
  private readonly modals = inject(VlModalService);

  /** Typing never asks the back end. */
  readonly list = new UserList(true);
  /**
   * Grows by 10 with showMore(), so two calls after a fresh search allow 50 rows. It lives outside
   * the list, which is why the methods that change the search have to reset it themselves.
   */
  private searchResultLimit = FIRST_ROWS;

  override beforeEnter(): void {
    this.list.enter();
  }

  override beforeLeave(): void {
    this.list.leave();
  }

  /**
   * A result shorter than the limit is returned whole: 12 ids with a limit of 30 give 12.
   */
  get shownUserIds(): string[] {
    return this.list.result.userIds.slice(0, this.searchResultLimit);
  }

  /**
   * Compares strictly, so exactly 30 ids at a limit of 30 offer nothing more, and 31 do.
   */
  get hasMore(): boolean {
    return this.list.result.userIds.length > this.searchResultLimit;
  }

  showMore(): void {
    this.searchResultLimit += MORE_ROWS;
  }

  changeSearchValue(text: string): void {
    this.searchResultLimit = FIRST_ROWS;
    this.list.changeSearchValue(text);
  }

  toggleSearchMode(): void {
    this.searchResultLimit = FIRST_ROWS;
    this.list.toggleSearchMode();
  }

  /**
   * The rows already unfolded stay if the list answers with a falsy value, since the limit is
   * reset only after a search that it confirms.
   */
  async advancedSearch(): Promise<void> {
    if (await this.list.advancedSearch()) this.searchResultLimit = FIRST_ROWS;
  }

  /**
   * Without an invited result the list is left as it is.
   */
  async inviteUser(): Promise<void> {
    const invited = await inject(AppInvitationService).inviteUser();
    if (invited) this.list.showInvited(invited);
  }

  /** For all who are listed, and not only those whose rows show. */
  async showInviteesSignUpInstructions(): Promise<void> {
    const invitedUserIds = this.list.result.userIds;
    if (invitedUserIds.length === 0) return;
    await this.modals.showInviteesSignUpInstructions({ invitedUserIds });
  }

  /**
   * Empty criteria stand for everybody; otherwise the criteria of the advanced search are sent.
   * Loading the data and writing the file share one catch, so a failure of either is reported
   * under the same text and no file follows a failed request.
   */
  async startExport(ofEverybody: boolean): Promise<void> {
    const criteria = ofEverybody ? {} : this.list.advanced.criteria;
    try {
      const data = await inject(UserSearchService).serverExportSearch(criteria);
      await inject(UserExportService).generateExportFile(data);
    } catch (error) {
      inject(ServerErrorService).report(error, `${NAME}: Error exporting users`);
    }
  }

  async showUserActionSheet({ user, smallProfile }: UserWrapper, event: Event): Promise<void> {
    const { id: userId } = user;
    // Decides the third button. Somebody created or invited gets the invitation code there, and
    // anybody else the picture upload, so the sheet has three buttons in both cases.
    const isStillToCome = smallProfile.isCreated || smallProfile.isInvited;
    await inject(VlActionSheetService).show(
      {
        buttons: [
          {
            text: t("common.button.open_profile"),
            icon: mdiAccountOutline,
            onTap: () => void openUserProfile(userId),
          },
          {
            text: t("common.button.edit_profile"),
            icon: mdiPencilOutline,
            onTap: () => void this.modals.showEditProfile({ userId }),
          },
          isStillToCome
            ? {
                text: t("common.label.show_invitation_code"),
                icon: mdiSend,
                onTap: () => void this.modals.showInviteeSignUpInstructions({ userId }),
              }
            : {
                text: t("common.button.edit_avatar_image"),
                icon: mdiCameraOutline,
                onTap: () => void this.uploadImage(userId),
              },
        ],
      },
      event,
    );
  }

  /**
   * The steps depend on each other: no picture picked means no request, and the profile is saved
   * only after the upload has reported success.
   */
  async uploadImage(userId: string): Promise<void> {
    const picture = await pickSquarePicture();
    if (!picture) return;
    const url = inject(ImageUrlService).profileUpload(userId);
    if (await inject(UploadService).uploadImage(url, picture)) {
      // The record has to change after the picture, or some would go on showing the old one.
      await inject(ProfileEditsService).saveUnchanged(userId);
    }
  }
}
