import { storedEntry } from "@/base/storage/stored-entry";
import { Config } from "@/config";

interface DesktopNotification {
  title: string;
  body: string;
  icon?: string;
  onClick: () => void;
}

/** Who has closed the question has answered it. */
const hasAsked = storedEntry<boolean>("askedForDesktopNotifications", { outlivesSignOut: true });

/** What the browser shows beside the app, while people do something else. */
export const desktopNotifications = {
  /** Once only, and as the answer to a click: browsers ignore other questions. */
  askOnce(): void {
    if (!isOffered() || Notification.permission !== "default" || hasAsked.value) return;
    hasAsked.value = true;
    void Notification.requestPermission();
  },

  /** Answers whether the person has allowed it. */
  show({ title, body, icon, onClick }: DesktopNotification): boolean {
    if (!isOffered() || Notification.permission !== "granted") return false;
    // What is told again takes the place of the former one, and is heard all the same.
    const options = { body, icon, tag: body, renotify: true };
    const shown = new Notification(title, options);
    shown.onclick = () => {
      window.focus();
      shown.close();
      onClick();
    };
    return true;
  },
};

/** Phones have them, too, but let no page show one. */
function isOffered(): boolean {
  return Config.IsBuildTargetBrowser && !Config.isMobileOrTablet && "Notification" in window;
}
