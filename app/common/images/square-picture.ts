const LARGEST_SIDE = 1536;

/**
 * The middle of a picture as a data address, small enough to be sent. Rejects when the file is no
 * picture.
 */
export async function squarePicture(file: Blob): Promise<string> {
  const picture = await createImageBitmap(file);
  const { width, height } = picture;
  const side = Math.min(width, height);
  const canvas = document.createElement("canvas");
  canvas.width = canvas.height = Math.min(side, LARGEST_SIDE);
  canvas
    .getContext("2d")!
    .drawImage(
      picture,
      (width - side) / 2,
      (height - side) / 2,
      side,
      side,
      0,
      0,
      canvas.width,
      canvas.height,
    );
  picture.close();
  return canvas.toDataURL("image/jpeg", 0.9);
}
