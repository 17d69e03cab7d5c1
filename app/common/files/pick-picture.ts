import type { ImageCropParameters } from "@/common/images/image-crop.controller";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { chooseFiles } from "./choose-files";
import type { FileWish } from "./file-chooser";

type PictureWish = Pick<FileWish, "isOfOneself"> & Pick<ImageCropParameters, "cropAreaType">;

/** Lets people choose a picture and the part of it that shows. Answers nothing when they change their mind. */
export async function pickPicture({ cropAreaType, ...wish }: PictureWish = {}): Promise<
  Blob | undefined
> {
  const [file] = await chooseFiles({ ...wish, onlyImages: true });
  // Cutting would stop what moves.
  if (!file || file.type === "image/gif") return file;
  const crop = { imageFile: file, cropAreaType };
  return (await inject(VlModalService).showImageCrop(crop)) ?? undefined;
}

export const pickSquarePicture = (wish?: Pick<FileWish, "isOfOneself">) =>
  pickPicture({ ...wish, cropAreaType: "square" });
