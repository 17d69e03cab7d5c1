import { t } from "@/base/language/texts";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";

export const PICTURE_TYPES = ["image/png", "image/gif", "image/jpeg"];

/** Larger ones would bring a phone to its knees before they are made small. */
const MOST_BYTES = 25 * 1024 * 1024;

/** Those files that the app can take as pictures. Says what is wrong with the others. */
export function usablePictures(files: File[]): File[] {
  const pictures = files.filter(({ type }) => PICTURE_TYPES.includes(type));
  const usable = pictures.filter(({ size }) => size <= MOST_BYTES);
  if (pictures.length < files.length) refuseFormat();
  else if (usable.length < pictures.length) refuseSize();
  return usable;
}

/** What browsers draw without failing. */
const HIGHEST = 20_000;

export const isTooHigh = ({ naturalHeight }: HTMLImageElement) => naturalHeight > HIGHEST;

/** All files but the pictures that are too high. Says so. */
export async function drawableFiles(files: File[]): Promise<File[]> {
  const refused = await Promise.all(files.map(isTooHighPicture));
  if (refused.includes(true)) refuseSize();
  return files.filter((_, index) => !refused[index]);
}

async function isTooHighPicture(file: File): Promise<boolean> {
  if (!file.type.startsWith("image/")) return false;
  const picture = new Image();
  // Only what can be read is too high: the rest is up to others.
  const isRead = new Promise((done) => (picture.onload = picture.onerror = done));
  picture.src = URL.createObjectURL(file);
  await isRead;
  URL.revokeObjectURL(picture.src);
  return isTooHigh(picture);
}

export function refuseFormat(): void {
  void inject(NotificationFactory).error(
    t("common.imageupload.notification.body.error.invalid_image_format"),
    t("common.imageupload.notification.title.error.invalid_image_format"),
  );
}

export function refuseSize(): void {
  void inject(NotificationFactory).error(
    t("common.notification.body.error.file_too_large"),
    t("common.notification.title.error.file_too_large"),
  );
}
