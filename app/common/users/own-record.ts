/*
 * Applies the signed-in person's record to the app: outbound authentication, language, terms still
 * to be accepted, time zone and own days. The language and the time zone are handled without being
 * awaited, so followOwnRecord returns before they are done, and each deals with its own failures.
 */
import { isUiLanguage } from "@/base/language/languages";
import { VlLanguageService } from "@/base/language/vl-language.service";
import { vlRemoteLogger } from "@/base/log/remote-logger";
import { UserService } from "@/base/session/user.service";
import { inject } from "@/registry";
import { ServerErrorService } from "@/ui/notification/server-error.service";
import { acceptTerms } from "./accept-terms";
import { celebrateOwnDays } from "./celebrate-own-days";
import type { User } from "./user";
import { UserDataService } from "./user-data.service";

/** Does what the record of the signed-in person asks of the app. */
export function followOwnRecord(user: User): void {
  if (user.outboundAuthenticationEnabled) inject(UserService).markAsOutboundAuthenticationUser();
  void applyLanguage(user);
  void reportTimezone(user);
  celebrateOwnDays(user);
}

async function applyLanguage(user: User): Promise<void> {
  try {
    if (isUiLanguage(user.language)) {
      await inject(VlLanguageService).setLanguageAndNotify(user.language);
    }
  } catch (error) {
    vlRemoteLogger.error("OwnRecord: Error applying the user's language", error);
  }
  // Stands after the catch, so the terms wait for the language to be set but are still asked for
  // when setting it failed.
  if (user.tosRequired) await acceptTerms(user);
}

async function reportTimezone(user: User): Promise<void> {
  const { timeZone } = Intl.DateTimeFormat().resolvedOptions();
  // Sends nothing while the record already names the device's zone.
  if (!timeZone || timeZone === user.timezone) return;
  const failure = "UserCacheService: Error sending device timezone to server";
  const sending = inject(UserDataService).setTimezone(timeZone);
  await inject(ServerErrorService)
    .logged(failure, sending)
    .catch(() => undefined);
}
