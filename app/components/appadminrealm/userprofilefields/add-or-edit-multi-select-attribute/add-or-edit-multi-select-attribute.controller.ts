/*
 * Edits a single value of a multi-select profile field in a dialog and hands the outcome to
 * whoever opened it. The input fields work on the draft of an edited record, which knows what has
 * changed since the start. On closing, the caller gets the changes, a marker for deletion, or
 * nothing when nothing was changed. Only a picture is uploaded at once; everything else waits
 * until the field itself is saved.
 */
import { VlLanguageService } from "@/base/language/vl-language.service";
import { type Changes, EditedRecord } from "@/base/records/edited-record";
import type { EditedAttribute } from "@/base/tenant/tenant-properties";
import { pickPicture } from "@/common/files/pick-picture";
import { UploadService } from "@/common/files/upload.service";
import { ImageUrlService } from "@/common/images/image-url.service";
import { inject } from "@/registry";
import { keepChanges } from "@/ui/forms/kept-changes";
import { EditedLanguages } from "@/ui/language/edited-languages";
import { DialogController } from "@/ui/modal/dialog";

interface Parameters {
  /** Tells it from others, for whoever has to leave it half written. */
  name: string;
  /** Missing for a new one. */
  multiSelectAttribute?: EditedAttribute;
}

/** What missing settings mean. */
const UNSET = {
  executeFunctionSetRoleSuperior: false,
  executeFunctionEnableFlagCanBeFoundByAllUsers: false,
  outboundAuthenticationMapping: "",
};

/** One of the values that a profile field offers. It is saved with its field. */
export class AddOrEditMultiSelectAttributeController extends DialogController<
  Parameters,
  Changes<EditedAttribute> | "multi-select-attribute-deleted"
> {
  readonly isNew = !this.parameters.multiSelectAttribute;
  /**
   * Later entries win, so a given value overrides the defaults. Position 0 is a placeholder, as
   * the field numbers its values itself when one is added.
   */
  readonly edited = new EditedRecord<EditedAttribute & typeof UNSET>({
    names: { [inject(VlLanguageService).getLanguage()]: "" },
    position: 0,
    ...UNSET,
    ...this.parameters.multiSelectAttribute,
  });
  /**
   * The record has to exist by now, so the order of these fields matters.
   */
  readonly kept = keepChanges(this.parameters.name, this.edited);
  readonly draft = this.edited.draft;
  /**
   * Passed as a function, so the names are read from the draft whenever they are needed.
   */
  readonly languages = new EditedLanguages(() => [this.draft.names]);

  get wasChecked(): boolean {
    return this.edited.wasChecked;
  }

  /** All languages share the picture. */
  get imageUrl(): string | undefined {
    return this.draft.imageUrls?.en;
  }

  override hasUnsavedChanges(): boolean {
    return this.edited.hasChanges;
  }

  async uploadImage(): Promise<void> {
    const picture = await pickPicture();
    // Nothing was picked, so the present picture stays. It also stays when the upload yields no
    // address.
    if (!picture) return;
    const service = inject(ImageUrlService).multiAttributeImageUpload();
    const address = await inject(UploadService).uploadNewImage(service, picture);
    if (address) this.draft.imageUrls = { en: address };
  }

  removeImage(): void {
    // The key is removed altogether, so the changes show it before and no longer after.
    delete this.draft.imageUrls;
  }

  /**
   * A missing name or an unfinished language keeps the dialog open.
   */
  async done(): Promise<void> {
    this.edited.wasChecked = true;
    if (this.languages.isNameMissing || !(await this.languages.areComplete())) return;
    if (!this.edited.hasChanges) return this.closeModal();
    const { edited, isNew } = this;
    // A new value has nothing before it and is handed over whole. For an existing one only the
    // changes go back, so that edits made by others elsewhere in it can survive.
    this.closeModal(isNew ? { before: {}, after: edited.takeCopy() } : edited.takeChanges());
  }

  delete(): void {
    this.closeModal("multi-select-attribute-deleted");
  }
}
