import { reactive } from "vue";
import { appEvents } from "@/base/events/app-events";
import { Config } from "@/config";

/** Whether the browser offers to install the web app. It does so when it is not installed yet. */
export const installOffer = reactive({ isThere: false });

export function watchInstallOffer(): void {
  addEventListener("beforeinstallprompt", () => (installOffer.isThere = true));
  if (Config.IsBuildTargetBrowser) appEvents.on("vl-startup-completed", describeWebApp);
}

/** Browsers read it as soon as it is named, also while the first screen is being built. */
function describeWebApp(): void {
  const link = document.createElement("link");
  link.rel = "manifest";
  link.href = "site.webmanifest";
  document.head.append(link);
}
