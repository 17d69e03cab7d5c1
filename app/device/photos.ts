import { toDataUrl } from "@/base/utils/data-url";
import { onDevice } from "./platform-ready";

/** Puts a picture among the photos of the phone. Answers whether the app may do that. */
export async function saveToPhotos(picture: Blob): Promise<boolean> {
  const dataUrl = await toDataUrl(picture);
  return (await onDevice(({ photos }) => photos.save(dataUrl))) === "saved";
}
