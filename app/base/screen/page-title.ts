import { BASE_CONFIG } from "@/config";

let name = BASE_CONFIG.settings.appName;
let unread = 0;

/** The title of the window: whose app it is, and how much in it is unread. */
export const pageTitle = {
  setName(title: string): void {
    name = title;
    show();
  },

  setBadgeCount(count: number): void {
    unread = count;
    show();
  },
};

function show(): void {
  document.title = unread ? `${name} (${unread})` : name;
}
