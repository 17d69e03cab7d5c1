import { reactive } from "vue";

/** Whether the browser offers to install the web app. It does so when it is not installed yet. */
export const installOffer = reactive({ isThere: false });

export function watchInstallOffer(): void {
  addEventListener("beforeinstallprompt", () => (installOffer.isThere = true));
}
