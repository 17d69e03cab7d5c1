import { onDevice } from "./platform-ready";

/** Gives the phone its own bars back. */
export function leaveFullScreen(): void {
  void onDevice(({ screen, statusBar }) => {
    screen.leaveFullScreen();
    statusBar.show();
  });
}
