import { markRaw } from "vue";
import { t } from "@/base/language/texts";
import { succeeds } from "@/base/utils/succeeds";
import { DialogController } from "@/ui/modal/dialog";
import { cutOut, type PicturePart } from "./cut-out";
import { isTooHigh, refuseFormat, refuseSize, usablePictures } from "./usable-pictures";

export interface ImageCropParameters {
  imageFile: File;
  /** Without it, the part may have any shape. */
  cropAreaType?: "square";
  /** In pixels, where it has to be smaller than pictures usually are. */
  largestSide?: number;
  /** How it is to be stored. Without it, as the file is. */
  type?: "image/webp";
}

/** Lets people choose which part of a picture shows. */
export class ImageCropController extends DialogController<ImageCropParameters, File> {
  /** As soon as it can be drawn. */
  picture?: HTMLImageElement;
  /** What it comes from: people may drop another one. */
  private file = this.parameters.imageFile;

  constructor(parameters: ImageCropParameters, closeModal: (result?: File) => void) {
    super(parameters, closeModal);
    this.untilEnd(() => this.forget());
    void this.show(parameters.imageFile);
  }

  get isSquare(): boolean {
    return this.parameters.cropAreaType === "square";
  }

  replace(files: FileList | undefined): void {
    const [file] = usablePictures([...(files ?? [])]);
    if (file) void this.show(file);
  }

  async uploadImage(part: PicturePart): Promise<void> {
    const { type = this.file.type, largestSide } = this.parameters;
    if (!this.picture) return;
    const cut = await cutOut(this.picture, part, type, largestSide);
    this.closeModal(new File([cut], this.file.name, { type: cut.type }));
  }

  private async show(file: File): Promise<void> {
    const picture = new Image();
    picture.alt = t("aria-label.image-to-crop");
    picture.src = URL.createObjectURL(file);
    const isPicture = await succeeds(picture.decode());
    if (this.hasEnded || !isPicture || isTooHigh(picture)) {
      URL.revokeObjectURL(picture.src);
      if (this.hasEnded) return;
      if (isPicture) refuseSize();
      else refuseFormat();
      if (!this.picture) this.closeModal();
      return;
    }
    this.forget();
    this.file = file;
    this.picture = markRaw(picture);
  }

  private forget(): void {
    if (this.picture) URL.revokeObjectURL(this.picture.src);
  }
}
