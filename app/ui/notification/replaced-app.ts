import { t } from "@/base/language/texts";
import { isReplaced } from "@/base/update/is-replaced";
import { inject } from "@/registry";
import { VlPopupService } from "@/ui/popup/vl-popup.service";

// With a new version, the files of the former one are gone. Whoever still works with that misses the code of every
// screen, dialog or export that he has not opened yet.

let isMissing = false;
let question: Promise<void> | undefined;

/** Offers to load the app anew. Several reasons make one question. */
export function offerReload(): Promise<void> {
  return (question ??= ask().finally(() => (question = undefined)));
}

/** Whether some code could not be had since the start. */
export const isCodeMissing = (): boolean => isMissing;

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
