import { onDevice } from "./platform-ready";

/** Resolves when the text can be pasted. */
export async function copyToClipboard(text: string): Promise<void> {
  if (window.deviceBridge) await onDevice(({ clipboard }) => clipboard.copy(text));
  else await navigator.clipboard.writeText(text);
}
