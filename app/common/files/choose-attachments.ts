import { untilDrawn } from "@/base/utils/until-drawn";
import { Config } from "@/config";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { chooseFiles } from "./choose-files";
import type { FileWish } from "./file-chooser";

/** Others would stop moving, or browsers can't draw them. */
const CUT = ["image/jpeg", "image/png", "image/webp"];

/**
 * Lets people choose files to go with something. A single picture may be larger than what it is to show. On
 * phones, that is done before.
 */
export async function chooseAttachments(wish?: FileWish): Promise<File[]> {
  const files = await chooseFiles({ ...wish, multipleUpload: true });
  const [picture] = files;
  const isAlone = files.length === 1 && picture && CUT.includes(picture.type);
  if (Config.isMobileOrTablet || !isAlone) return files;
  const part = await inject(VlModalService).showImageCrop({ imageFile: picture });
  // As it leaves, the dialog gives the focus back: only then can others take it.
  await untilDrawn();
  return part ? [part] : [];
}
