import { lookupFileInfoBlob } from "./file-info";
import { type PictureSize, shrinkPicture } from "./shrink-picture";

const MOST: PictureSize = { width: 1536, height: 1536 };

/**
 * A photo as it is sent: upright, no larger than screens show it, and without what the camera has noted
 * of the place. What moves and what browsers can't draw stays as it is. Rejects a file that is no picture.
 */
export async function toSmallPicture(file: File): Promise<File> {
  const { isImage, isImageButDoNotCropOrResize, filename } = lookupFileInfoBlob(file);
  if (!isImage || isImageButDoNotCropOrResize) return file;
  const small = await shrinkBesideThePage(file);
  return new File([small], filename, { type: small.type });
}

/** Drawing a large photo takes so long that the page would stand still meanwhile. */
function shrinkBesideThePage(picture: File): Promise<Blob> {
  const worker = new Worker(new URL("./shrink-picture.worker.ts", import.meta.url), {
    type: "module",
  });
  return new Promise<Blob>((resolve, reject) => {
    const fail = () => reject(new Error("This picture can't be read"));
    worker.onmessage = ({ data }: MessageEvent<Blob | undefined>) =>
      data ? resolve(data) : fail();
    // Without a connection its code is missing, and the picture is as sound as before.
    worker.onerror = () => shrinkPicture(picture, MOST).then(resolve, fail);
    worker.postMessage({ picture, most: MOST });
  }).finally(() => worker.terminate());
}
