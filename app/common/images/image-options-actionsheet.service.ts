/*
 * Builds two choices for one picture, save and share, and hands them to the action sheet together
 * with the event that asked for them. Nothing is loaded or shared before a tap: the two services
 * are looked up inside the handlers, each with the address that was given here.
 */
import { mdiDownload, mdiShareVariantOutline } from "@quasar/extras/mdi-v7";
import { t } from "@/base/language/texts";
import { VlSocialShareService } from "@/common/sharing/vl-social-share.service";
import { inject } from "@/registry";
import { VlActionSheetService } from "@/ui/action-sheet/vl-action-sheet.service";
import { VlSaveImageService } from "./vl-save-image.service";

/** Offers what can be done with a picture. */
export class ImageOptionsActionsheetService {
  async showImageOptionsActionSheet(address: string, event: Event): Promise<void> {
    const save = {
      text: t("common.imageupload.asbutton.save_photo"),
      icon: mdiDownload,
      onTap: () => inject(VlSaveImageService).saveImage(address),
    };
    const share = {
      text: t("common.imageupload.asbutton.share_photo"),
      icon: mdiShareVariantOutline,
      onTap: () => inject(VlSocialShareService).shareImage(address),
    };
    await inject(VlActionSheetService).show({ buttons: [save, share] }, event);
  }
}
