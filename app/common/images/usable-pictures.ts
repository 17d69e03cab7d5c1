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
