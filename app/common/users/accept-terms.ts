/*
 * Asks for consent in a popup, saves the accepted version and only then notes in the user cache
 * that nothing is required any more.
 */
import { t, tMarkup } from "@/base/language/texts";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { inject } from "@/registry";
import { VlPopupService } from "@/ui/popup/vl-popup.service";
import type { User } from "./user";
import { UserCacheService } from "./user-cache.service";
import { UserDataService } from "./user-data.service";

/**
 * Shared by all calls, whatever user or version they bring.
 */
let isAsking = false;

/** Asks the signed-in person to accept the new terms of use, once however often the record comes meanwhile. */
export async function acceptTerms(user: User): Promise<void> {
  if (isAsking) return;
  // Set before the await, so a call that comes while the popup is open finds it.
  isAsking = true;
  const hasAccepted = await inject(VlPopupService).alert(
    t("common.tos.popup.title.accept_tos"),
    tMarkup("common.tos.popup.body.accept_tos"),
    t("common.button.accept"),
    { mustBeAnswered: true },
  );
  isAsking = false;
  if (!hasAccepted) return;
  try {
    await inject(UserDataService).acceptTosVersion(user.tosVersion);
    // Reached only once the version is saved; a failure is logged, leaves the cache untouched and
    // doesn't reach the caller.
    inject(UserCacheService).noteChange(user.id, { tosRequired: false });
  } catch (error) {
    vlRemoteLogger.error("UserCacheService: TOS version acceptance not saved", error);
  }
}
