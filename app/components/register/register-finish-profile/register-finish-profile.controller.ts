/*
 * Collects the names, the picture and the tenant's own fields of a new member, and sends them in
 * two steps: first the record, then the picture. The record decides: if it is refused, the dialog
 * stays open and the mistake is shown at a field or in a notice. A failed picture is only logged.
 * Afterwards the dialog closes and the one for the password opens with the same registration id.
 * Without registration details the constructor reports a broken link and closes at once.
 */
import { VlKeyboardService } from "@/base/keyboard/vl-keyboard.service";
import { t } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { AppSystemService } from "@/base/tenant/app-system.service";
import { TenantConfigurationService } from "@/base/tenant/tenant-configuration.service";
import { pickSquarePicture } from "@/common/files/pick-picture";
import { UploadService } from "@/common/files/upload.service";
import { DefaultImageService } from "@/common/images/default-image.service";
import { makeProfileFields, valuesToStore } from "@/common/profile-fields/profile-field";
import { sayRegistrationIsCompleted } from "@/common/registration/code-refusals";
import {
  RegistrationDataService,
  type RegistrationRecord,
} from "@/common/registration/registration-data.service";
import { generateUserDisplayName } from "@/common/users/user-wrapper";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { Field, required } from "@/ui/forms/field";
import { Form } from "@/ui/forms/form";
import { DialogController } from "@/ui/modal/dialog";
import { NotificationFactory } from "@/ui/notification/notification.factory";
import { ServerErrorService } from "@/ui/notification/server-error.service";

const NAME = "RegisterFinishProfileController";

/**
 * Lets the fields below be built even without details, before the constructor body closes the
 * dialog.
 */
const NO_REGISTRATION: RegistrationRecord = {
  id: "",
  username: "",
  emailExists: false,
  mobilePhoneNumberExists: false,
};

interface FinishProfileParameters {
  registrationDetails?: RegistrationRecord;
}

/** Who the new member is: the names, a picture and what the company wants to know. */
export class RegisterFinishProfileController extends DialogController<FinishProfileParameters> {
  private readonly data = inject(RegistrationDataService);
  private readonly notifications = inject(NotificationFactory);
  private readonly serverErrors = inject(ServerErrorService);
  private readonly keyboard = inject(VlKeyboardService);
  private readonly modals = inject(VlModalService);
  private readonly images = inject(DefaultImageService);
  private readonly tenant = inject(TenantConfigurationService).getTenantProperties();

  /**
   * The parameters can be read here because field initialisers run after super has returned.
   */
  readonly registration = this.parameters.registrationDetails ?? NO_REGISTRATION;
  readonly isSimpleAvatar = Boolean(this.tenant.simpleAvatarImageEnabled);
  imageUrl = this.images.getDefaultImageForProfile(this.isSimpleAvatar);

  /**
   * Stands before the name fields, whose rules ask for it whenever they run.
   */
  readonly mayEditNames = inject(AppSystemService).isProtectedButAllowedForCurrentUser(
    this.tenant.userChangeNameProtection,
    true,
  );
  readonly firstname = this.nameField(this.registration.firstname);
  readonly lastname = this.nameField(this.registration.lastname);
  readonly profileFields = makeProfileFields(this.registration, { isUserHimself: true });

  /**
   * Holds the very fields that are shown, so send in save covers the names and the tenant's fields
   * together.
   */
  readonly form = new Form(
    this.firstname,
    this.lastname,
    ...this.profileFields.map(({ field }) => field),
  );

  constructor(parameters: FinishProfileParameters, closeModal: () => void) {
    super(parameters, closeModal);
    // The initialisers have run by now, so the notifications that refuseBrokenLink needs are
    // there.
    if (!parameters.registrationDetails) this.refuseBrokenLink();
  }

  /** The way back here leads through the code again: nobody should lose it by a tap. */
  override hasUnsavedChanges(): boolean {
    return true;
  }

  override async cancel(): Promise<void> {
    this.keyboard.closeKeyboard();
    await super.cancel();
  }

  /** Never shows the same picture twice in a row. */
  shuffleImage(): void {
    const before = this.imageUrl;
    // Draws until the picture differs: with A in view, the draws A, A, B end at B. The service
    // must therefore have at least one other picture to give.
    while (this.imageUrl === before) this.imageUrl = this.images.getDefaultImageForProfile(false);
  }

  async pickImage(): Promise<void> {
    const picture = await pickSquarePicture({ isOfOneself: true });
    // Whoever picks nothing keeps the picture in view.
    if (!picture) return;
    const address = URL.createObjectURL(picture);
    // The address has to last until save has fetched it, so it is given back only when the
    // controller ends. After several picks all of them are held until then.
    this.untilEnd(() => URL.revokeObjectURL(address));
    this.imageUrl = address;
  }

  save(): Promise<void> {
    return this.form.send(async () => {
      this.notifications.showWithSpinner(t("common.notification.save_progress"));
      try {
        await this.data.updateRegistration(this.registration.id, this.editedRegistration());
      } catch (error) {
        // The progress goes before the reason is shown, and the dialog stays open with everything
        // that was typed.
        this.notifications.hide();
        this.refused(error);
        return;
      }
      // Waits for the picture before closing, as the address of a picked one does not outlive the
      // controller. It comes after the record, so a refused profile uploads nothing.
      await this.uploadImage();
      this.closeModal();
      void this.modals.showRegisterFinishPassword({ registrationId: this.registration.id });
    });
  }

  private nameField(name = ""): Field {
    return new Field(name, {
      rules: {
        // Whoever may not edit the names passes both rules, or an empty protected name would block
        // the save for good.
        required: (value) => !this.mayEditNames || required(value),
        // Counted without the spaces around it: " A " has one letter and fails, "Al" passes.
        length: (value) => !this.mayEditNames || value.trim().length >= 2,
      },
    });
  }

  private refuseBrokenLink(): void {
    vlRemoteLogger.error(`${NAME}: Error, no code from server received`);
    void this.notifications.error(
      t("register.notification.body.no_code_in_link_error"),
      t("register.notification.title.no_code_in_link_error"),
    );
    this.closeModal();
  }

  private editedRegistration(): RegistrationRecord {
    const names = {
      firstname: this.firstname.value.trim(),
      lastname: this.lastname.value.trim(),
    };
    // Later entries win: the stored record is the base, the edited fields lie over it, and the
    // names come last. What the dialog does not know goes back unchanged. The alias is made from
    // the trimmed names, so Ann and Lee give "Lee, Ann".
    return {
      ...this.registration,
      ...valuesToStore(this.profileFields, this.registration),
      ...names,
      alias: generateUserDisplayName(names, "last-first"),
    };
  }

  private refused(error: unknown): void {
    // Anything but a conflict says nothing about a single field, so it is reported as a whole.
    if (!this.serverErrors.conflict(error)) {
      this.serverErrors.report(error, `${NAME}: Error completing the registration`);
      return;
    }
    const fieldId = this.serverErrors.getDetailValue<string>(error, "customFieldId");
    // No id, or one that is not among the fields shown, finds nothing and is read as a
    // registration that is already complete.
    const taken = this.profileFields.find(({ id }) => id === fieldId);
    if (taken) taken.markAsTaken();
    else sayRegistrationIsCompleted();
  }

  /** The picture is one of the app's own, or one that was picked. A member without one is still a member. */
  private async uploadImage(): Promise<void> {
    const url = this.data.imageUpload(this.registration.id);
    try {
      // Fetch reads both kinds of address, that of an image of the app and the object address of a
      // picked file, so both end up as a blob.
      const picture = await (await fetch(this.imageUrl)).blob();
      await inject(UploadService).uploadImage(url, picture);
    } catch (error) {
      // The error ends here, so save goes on to close the dialog and ask for the password.
      this.notifications.hide();
      vlRemoteLogger.error(`${NAME}: Upload image error`, error);
    }
  }
}
