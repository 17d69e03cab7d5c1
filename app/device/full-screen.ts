import { onDevice } from "./platform-ready";

/** Gives the phone its own bars back. */
export function leaveFullScreen(): void {
  void onDevice(({ screen, statusBar }) => {
    screen.leaveFullScreen();
    statusBar.show();
  });
}

/** What is shown has the whole screen. */
export async function hideStatusBar(): Promise<void> {
  await onDevice(({ statusBar }) => statusBar.hide());
}
