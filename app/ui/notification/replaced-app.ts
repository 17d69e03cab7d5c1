import { t } from "@/base/language/texts";
import { Config } from "@/config";
import { inject } from "@/registry";
import { VlPopupService } from "@/ui/popup/vl-popup.service";

// With a new version, the files of the former one are gone. Whoever still works with that misses the code of every
// screen, dialog or export that he has not opened yet.

let isMissing = false;
let question: Promise<void> | undefined;
/** A screen may miss twenty files at once. */
let comparison: ReturnType<typeof compare> | undefined;

/** Offers to load the app anew. Several reasons make one question. */
export function offerReload(): Promise<void> {
  return (question ??= ask().finally(() => (question = undefined)));
}

/** Whether some code could not be had since the start. */
export const isCodeMissing = (): boolean => isMissing;

/** Whether another version is served by now. Without an answer, nobody knows. */
export function isReplaced(): Promise<boolean | undefined> {
  return (comparison ??= compare().finally(() => (comparison = undefined)));
}

/** Most parts of a screen come by themselves, and nobody hears that they can't. */
export function watchMissingCode(): void {
  let isOffered = false;
  addEventListener("vite:preloadError", async () => {
    isMissing = true;
    if (isOffered || !(await isReplaced()) || isOffered) return;
    isOffered = true;
    void offerReload();
  });
}

async function ask(): Promise<void> {
  const wantsReload = await inject(VlPopupService).confirm(
    t("appconfig.notification.title.browser.app_outdated"),
    t("appconfig.notification.body.browser.app_outdated"),
    t("appconfig.button.ok_reload_app"),
    { cancelText: t("common.button.close") },
  );
  if (wantsReload) location.reload();
}

/** Two versions may have the same number, but the names of their files say what these hold. */
async function compare(): Promise<boolean | undefined> {
  const code = document.querySelector("script[type=module][src]")?.getAttribute("src");
  if (!Config.IsBuildTargetBrowser || !code) return false;
  try {
    const page = await fetch(location.pathname, { cache: "no-store" });
    return page.ok ? !(await page.text()).includes(code) : undefined;
  } catch {
    return undefined;
  }
}
