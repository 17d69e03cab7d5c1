import { onDevice } from "./platform-ready";

export interface DeviceEmail {
  to: string;
  subject: string;
  htmlBody: string;
  /** Addresses of files on the phone. */
  files: string[];
}

/** The mail program of the phone. */
export const deviceEmail = {
  async canSend(): Promise<boolean> {
    return (await onDevice(({ email }) => email.canSend())) ?? false;
  },

  /** Resolves when the person has left the program. Only iOS tells whether the mail was sent. */
  async compose(email: DeviceEmail): Promise<{ isSent?: boolean }> {
    return (await onDevice((bridge) => bridge.email.compose(email))) ?? {};
  },
};
