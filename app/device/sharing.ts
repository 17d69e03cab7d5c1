import { fromFile } from "./device-file";
import { onDevice } from "./platform-ready";

/** What one app hands to another. */
export interface Shared {
  text: string;
  subject: string;
  file?: File;
}

/** What a certain app of the phone is handed. */
export interface SharedMessage {
  text?: string;
  link?: string;
}

/** Hands texts and pictures to other apps: through the phone, or the browser where it can. */
export const deviceSharing = {
  /** Whether people can choose an app to share with. Many browsers on computers offer none. */
  hasShareSheet(): boolean {
    return Boolean(window.deviceBridge ?? navigator.share);
  },

  /** Resolves when the person has shared it, or thought better of it. */
  async share({ text, subject, file }: Shared): Promise<void> {
    if (window.deviceBridge) {
      const deviceFile = file && (await fromFile(file));
      await onDevice(({ sharing }) => sharing.share({ text, subject, file: deviceFile }));
      return;
    }
    try {
      await navigator.share({ text, title: subject, files: file && [file] });
    } catch (error) {
      if (!(error instanceof DOMException && error.name === "AbortError")) throw error;
    }
  },

  async canShareWith(app: string, message: SharedMessage): Promise<boolean> {
    return (await onDevice(({ sharing }) => sharing.canShareWith(app, message))) ?? false;
  },

  async shareWith(app: string, message: SharedMessage): Promise<void> {
    await onDevice(({ sharing }) => sharing.shareWith(app, message));
  },
};
