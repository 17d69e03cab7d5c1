import { onDevice } from "./platform-ready";

/** Reads a printed code with the camera. Answers nothing when the person leaves before. */
export function scanQrCode(): Promise<string | undefined> {
  return onDevice(({ scanner }) => scanner.scanQrCode());
}
