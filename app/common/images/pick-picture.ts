import { chooseFiles } from "@/common/files/choose-files";
import { VlModalService } from "@/dialogs/vl-modal.service";
import { inject } from "@/registry";
import { untilClosed } from "@/ui/modal/until-closed";

/** Lets people choose a picture and the square of it that shows. Answers nothing when they change their mind. */
export async function pickSquarePicture(): Promise<Blob | undefined> {
  const [file] = await chooseFiles({ onlyImages: true });
  // Cutting would stop what moves.
  if (!file || file.type === "image/gif") return file;
  const dialog = inject(VlModalService).showImageCrop({ imageFile: file, cropAreaType: "square" });
  return (await untilClosed(dialog, "Error opening the crop dialog")) ?? undefined;
}
