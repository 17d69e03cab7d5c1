import type { ImageCropParameters } from "@/common/images/image-crop.controller";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { chooseFiles } from "./choose-files";
import type { FileWish } from "./file-chooser";

type PictureWish = Pick<FileWish, "isOfOneself"> & Omit<ImageCropParameters, "imageFile">;

/** Lets people choose a picture and the part of it that shows. Answers nothing when they change their mind. */
export async function pickPicture({ isOfOneself, ...part }: PictureWish = {}): Promise<
  Blob | undefined
> {
  const [file] = await chooseFiles({ isOfOneself, onlyImages: true });
  // Cutting would stop what moves.
  if (!file || (file.type === "image/gif" && !part.type)) return file;
  return (await inject(VlModalService).showImageCrop({ imageFile: file, ...part })) ?? undefined;
}

export const pickSquarePicture = (wish?: Omit<PictureWish, "cropAreaType">) =>
  pickPicture({ ...wish, cropAreaType: "square" });
