import { onDevice } from "./platform-ready";

/** The short sound with which the phone tells of a message. */
const MESSAGE = 1003;

/** Browsers keep their own sounds to themselves. */
export async function playMessageSound(): Promise<void> {
  await onDevice(({ sounds }) => sounds.play(MESSAGE));
}
