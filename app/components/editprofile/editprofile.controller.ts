/*
 * Loads one user's record into a form, keeps a newly chosen picture in memory, and stores both in
 * a fixed order: reload the record, change the role, write the profile, upload the picture, write
 * the profile again. A step runs only when the one before it has succeeded, and a failure leaves
 * the dialog open with its entries. EditedProfile holds the state of the fields, while the
 * controller holds the picture and the order of the requests.
 */
import { appEvents } from "@/base/events/app-events";
import { VlKeyboardService } from "@/base/keyboard/vl-keyboard.service";
import { t, type TextKey } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { UserService } from "@/base/session/user.service";
import { AppSystemService } from "@/base/tenant/app-system.service";
import { succeeds } from "@/base/utils/succeeds";
import { VlPhoneNumberService } from "@/common/contact/vl-phone-number.service";
import { pickSquarePicture } from "@/common/files/pick-picture";
import { UploadService } from "@/common/files/upload.service";
import { ImageUrlService } from "@/common/images/image-url.service";
import { ProfileEditsService } from "@/common/users/profile-edits.service";
import { UserCacheService } from "@/common/users/user-cache.service";
import { UserDataService } from "@/common/users/user-data.service";
import { inject } from "@/registry";
import { loadUndisputed } from "@/ui/forms/laid-over";
import { DialogController } from "@/ui/modal/dialog";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { EditedProfile } from "./edited-profile";
import { superiorRoleChange } from "./superior-role";

/**
 * Declaration merging adds the event to the shared interface, so that the emit in storeProfile is
 * checked by name and needs no payload.
 */
declare module "@/base/events/app-events" {
  interface AppEvents {
    /** What the signed-in person may see can depend on the own profile. */
    "userprofile:changed-own-userprofile": void;
  }
}

const NAME = "EditProfileController";
/**
 * Body first, then title, the same order as in the call to notifications.error in load.
 */
const NOT_SAVED: [TextKey, TextKey] = [
  "editprofile.notification.body.update_profile_error",
  "editprofile.notification.title.update_profile_error",
];

/** Changes one's own profile or, for those who may, somebody else's. */
export class EditProfileController extends DialogController<{ userId: string }> {
  private readonly users = inject(UserCacheService);
  private readonly data = inject(UserDataService);
  private readonly user = inject(UserService);
  private readonly images = inject(ImageUrlService);
  private readonly uploads = inject(UploadService);
  private readonly keyboard = inject(VlKeyboardService);
  private readonly notifications = inject(NotificationFactory);
  private readonly serverErrors = inject(ServerErrorService);

  /** As soon as it is loaded. */
  profile?: EditedProfile;
  /** Waits to be uploaded. Until then only this dialog shows it. */
  private picture?: { file: Blob; url: string };

  constructor(parameters: { userId: string }, closeModal: () => void) {
    super(parameters, closeModal);
    // An object URL keeps its file in memory until it is revoked, so a picture that was never
    // saved has to be let go when the dialog ends.
    this.untilEnd(() => this.replacePicture(undefined));
    // Nobody waits for this. Until it is done, profile is undefined, and the getters and save have
    // to cope with that.
    void this.load();
  }

  /**
   * The unsaved picture goes before the stored one, even while the profile is still loading. With
   * neither of them the answer is undefined.
   */
  get imageUrl(): string | undefined {
    if (this.picture || !this.profile) return this.picture?.url;
    const { id, lastModified } = this.profile.userWrapper.user;
    return this.images.profilePreview(id, lastModified);
  }

  /** While a new address or number belongs to somebody else, there is nothing to save. */
  get isBlocked(): boolean {
    // The empty object stands in while the profile is loading, so the answer is then false.
    const { email, mobilePhoneNumber } = this.profile ?? {};
    return Boolean(email?.isRefused || mobilePhoneNumber?.isRefused);
  }

  /**
   * The picture is no part of EditedProfile and has to be asked about separately, or closing would
   * drop it without a question.
   */
  override hasUnsavedChanges(): boolean {
    return Boolean(this.picture || this.profile?.hasChanges);
  }

  protected override get dismissQuestion(): string {
    return t("editprofile.actionsheet.title.confirm_cancel_edit");
  }

  override async cancel(): Promise<void> {
    this.keyboard.closeKeyboard();
    await super.cancel();
  }

  async changePicture(): Promise<void> {
    const file = await pickSquarePicture({ isOfOneself: true });
    // Without a file from the picker, an earlier choice stays as it is.
    if (file) this.replacePicture(file);
  }

  async save(): Promise<void> {
    const { profile } = this;
    // Does nothing as long as the profile is not loaded.
    await profile?.form.send(async () => {
      this.notifications.showWithSpinner(t("common.notification.save_progress"));
      // These checks can block the form, so isBlocked is read only after they have finished.
      await profile.checked();
      if (!profile.form.isBlocked && (await this.store(profile))) this.closeModal();
      else this.notifications.hide();
    });
  }

  private async load(): Promise<void> {
    const { userId } = this.parameters;
    const isOwn = userId === this.user.getUserId();
    try {
      // The three requests run side by side. If the user or the phone number data fails, the whole
      // load fails and the dialog closes; a failed refresh of the custom fields is swallowed, and
      // the form is built all the same.
      const [userWrapper] = await Promise.all([
        isOwn ? this.users.getCurrentUser(true) : this.users.refreshUser(userId),
        inject(VlPhoneNumberService).load(),
        // The form asks for the fields that the company has by now.
        inject(AppSystemService)
          .refreshUserProfileCustomFields()
          .catch(() => undefined),
      ]);
      this.profile = new EditedProfile(userWrapper);
    } catch (error) {
      // Somebody who has already left the dialog needs neither a second closing nor a message.
      if (this.hasEnded) return;
      this.closeModal();
      if (this.serverErrors.handleError(error)) return;
      vlRemoteLogger.error(`${NAME}: Error loading the profile`, error);
      void this.notifications.error(
        t("editprofile.notification.body.profile_not_available_error"),
        t("editprofile.notification.title.profile_not_available_error"),
        { offersSignOut: true },
      );
    }
  }

  /** Answers whether all is stored. Whatever is not, stays in the dialog. */
  private async store(profile: EditedProfile): Promise<boolean> {
    // Reads userWrapper after the refresh and builds a second EditedProfile from it, so these are
    // the values of the record and not the entries in the dialog. A deleted user gives undefined.
    const load = async () => {
      await this.refresh(profile);
      const { userWrapper } = profile;
      return userWrapper.smallProfile.deleted ? undefined : new EditedProfile(userWrapper).values;
    };
    if (!(await succeeds(loadUndisputed(profile, load)))) return false;
    // The role goes first because superiorRoleChange compares the entries with the record. If a
    // newly chosen value makes a superior, that is true against false, which gives
    // "addRoleAppSuperior"; once the profile is stored, it would be true against true, and the
    // change would be lost. If the role fails, the profile is not written either, so the next try
    // still finds the difference.
    const isStored = (await this.storeRole(profile)) && (await this.storeProfile(profile));
    if (!isStored || !this.picture) return isStored;
    const url = this.images.profileUpload(profile.userWrapper.user.id);
    if (!(await this.uploads.uploadImage(url, this.picture.file))) return false;
    // The record has to change after the picture, or some would go on showing the old one.
    const isShown = (await succeeds(this.refresh(profile))) && (await this.storeProfile(profile));
    // If the second write fails, the picture is kept, so hasUnsavedChanges stays true and the next
    // save uploads it again.
    if (isShown) this.replacePicture(undefined);
    return isShown;
  }

  /** Changes are laid over the record as it is now. Where that can't be had, nothing is saved. */
  private async refresh({ userWrapper }: EditedProfile): Promise<void> {
    const loading = this.users.reloadUser(userWrapper.user.id);
    await this.serverErrors.told(`${NAME}: Error loading the profile to save`, loading, NOT_SAVED);
  }

  private async storeRole({ userWrapper, profileFields }: EditedProfile): Promise<boolean> {
    const { user } = userWrapper;
    const change = superiorRoleChange(user, profileFields);
    // Having nothing to change counts as success, and so does lacking the right to change it: the
    // profile is then saved without touching the role.
    if (!change || !this.user.hasRoleAdminOrSuperior()) return true;
    // The value of change is itself the name of the method to call on UserDataService.
    const changing = this.serverErrors.told(
      `${NAME}: Error changing the role`,
      this.data[change](user.id),
      NOT_SAVED,
    );
    return succeeds(changing);
  }

  private async storeProfile(profile: EditedProfile): Promise<boolean> {
    const { id } = profile.userWrapper.user;
    const isStored = await inject(ProfileEditsService).updateUserProfile(id, profile.changes);
    // A save with a new picture comes through here twice, so listeners have to bear hearing this
    // twice.
    if (isStored && profile.isUserHimself) appEvents.emit("userprofile:changed-own-userprofile");
    return isStored;
  }

  /**
   * The one place that sets picture, so that the URL of the old one is revoked before its last
   * reference is gone. Passing undefined just clears it.
   */
  private replacePicture(file: Blob | undefined): void {
    if (this.picture) URL.revokeObjectURL(this.picture.url);
    this.picture = file && { file, url: URL.createObjectURL(file) };
  }
}
