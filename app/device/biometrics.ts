import { onDevice } from "./platform-ready";

export type BiometricKind = "face" | "finger" | "other";

/** What the phone shows while it looks at somebody. */
export interface BiometricQuestion {
  reason: string;
  cancelText: string;
  /** The other way to prove oneself. */
  codeText: string;
  /** Whether that is the code of the phone; without it, the question ends there. */
  allowsDeviceCode: boolean;
}

/** The phone's own check of who holds it: by face, finger or code. */
export const deviceBiometrics = {
  getKind(): Promise<BiometricKind | undefined> {
    return onDevice(({ biometrics }) => biometrics.getKind());
  },

  async check(question: BiometricQuestion): Promise<boolean> {
    return (await onDevice(({ biometrics }) => biometrics.check(question))) ?? false;
  },
};
