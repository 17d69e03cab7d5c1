import type { ImageCropParameters } from "@/common/images/image-crop.controller";
import { refuseFormat } from "@/common/images/usable-pictures";
import { Config } from "@/config";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { chooseFiles } from "./choose-files";
import type { FileWish } from "./file-chooser";
import { toSmallPicture } from "./small-picture";

export interface PictureWish
  extends Pick<FileWish, "isOfOneself">, Omit<ImageCropParameters, "imageFile"> {
  /** On phones, people take the photo for this and nobody asks for a part of it. */
  isWholeOnPhones?: true;
}

/** Lets people choose a picture and the part of it that shows. Answers nothing when they change their mind. */
export async function pickPicture({
  isOfOneself,
  isWholeOnPhones,
  ...part
}: PictureWish = {}): Promise<Blob | undefined> {
  const [file] = await chooseFiles({ isOfOneself, onlyImages: true });
  // Cutting would stop what moves.
  if (!file || (file.type === "image/gif" && !part.type)) return file;
  if (isWholeOnPhones && Config.isMobileOrTablet) {
    return toSmallPicture(file).catch(() => {
      refuseFormat();
      return undefined;
    });
  }
  return (await inject(VlModalService).showImageCrop({ imageFile: file, ...part })) ?? undefined;
}

export const pickSquarePicture = (wish?: Omit<PictureWish, "cropAreaType">) =>
  pickPicture({ ...wish, cropAreaType: "square" });
