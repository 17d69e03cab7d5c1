/** A part of a picture, in parts of its width and height from 0 to 1. */
export interface PicturePart {
  left: number;
  top: number;
  width: number;
  height: number;
}

/** Pictures as small as signs are stored as WebP, and look as good with less. */
const qualityOf = (type: string) => (type === "image/webp" ? 0.5 : 0.9);

/** A part of a picture as a picture of its own, small enough to be sent. */
export function cutOut(
  picture: HTMLImageElement,
  part: PicturePart,
  type: string,
  largestSide = 1536,
): Promise<Blob> {
  const { naturalWidth, naturalHeight } = picture;
  const width = part.width * naturalWidth;
  const height = part.height * naturalHeight;
  const scale = Math.min(1, largestSide / Math.max(width, height));
  const canvas = document.createElement("canvas");
  canvas.width = Math.round(width * scale);
  canvas.height = Math.round(height * scale);
  const context = canvas.getContext("2d")!;
  context.scale(canvas.width / width, canvas.height / height);
  context.translate(-part.left * naturalWidth, -part.top * naturalHeight);
  // All of it: asked for a part of a photo that is stored turned, WebKit draws another one.
  context.drawImage(picture, 0, 0, naturalWidth, naturalHeight);
  return new Promise((resolve, reject) => {
    const take = (cut: Blob | null) =>
      cut ? resolve(cut) : reject(new Error("Nothing was drawn"));
    canvas.toBlob(take, type, qualityOf(type));
  });
}
