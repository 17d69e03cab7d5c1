import { toFile } from "./device-file";
import { onDevice } from "./platform-ready";

export interface PhotoWish {
  /** Begins with the camera that looks at the person. */
  isFront: boolean;
  mayBeVideo: boolean;
}

/** Opens the phone's camera. Answers nothing when the person leaves it before. */
export async function takePhoto(wish: PhotoWish): Promise<File | undefined> {
  const photo = await onDevice(({ camera }) => camera.take(wish));
  return photo && toFile(photo);
}

/** Whether the camera has failed because its owner does not let the app use it. */
export async function isCameraRefused(): Promise<boolean> {
  return (await onDevice(({ camera }) => camera.isAllowed())) === false;
}
