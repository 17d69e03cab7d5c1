import { chooseFiles } from "@/common/files/choose-files";
import type { FileWish } from "@/common/files/file-chooser";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";

/** Lets people choose a picture and the square of it that shows. Answers nothing when they change their mind. */
export async function pickSquarePicture(
  wish?: Pick<FileWish, "isOfOneself">,
): Promise<Blob | undefined> {
  const [file] = await chooseFiles({ ...wish, onlyImages: true });
  // Cutting would stop what moves.
  if (!file || file.type === "image/gif") return file;
  const crop = { imageFile: file, cropAreaType: "square" } as const;
  return (await inject(VlModalService).showImageCrop(crop)) ?? undefined;
}
