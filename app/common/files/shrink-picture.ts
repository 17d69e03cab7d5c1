/** How large a picture may be. It keeps its shape. */
export interface PictureSize {
  width: number;
  height: number;
}

/** Draws a picture upright and small enough. Runs beside the page, and where that isn't possible, in it. */
export async function shrinkPicture(picture: Blob, most: PictureSize): Promise<Blob> {
  const bitmap = await createImageBitmap(picture, { imageOrientation: "from-image" });
  const scale = Math.min(1, most.width / bitmap.width, most.height / bitmap.height);
  const width = Math.round(bitmap.width * scale);
  const height = Math.round(bitmap.height * scale);
  const canvas = new OffscreenCanvas(width, height);
  const context = canvas.getContext("2d")!;
  context.imageSmoothingQuality = "high";
  context.drawImage(bitmap, 0, 0, width, height);
  bitmap.close();
  return canvas.convertToBlob({ type: picture.type, quality: 0.85 });
}
