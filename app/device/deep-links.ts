import { onDevice } from "./platform-ready";

/** Links that the phone hands to the app: those of its own scheme, and those to its web host. */
export const deepLinks = {
  onOpen(listener: (link: string) => void): void {
    void onDevice(({ app }) => app.onOpenLink(listener));
  },
};
