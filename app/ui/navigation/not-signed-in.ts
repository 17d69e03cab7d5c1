import { t } from "@/base/language/texts";
import { appRouter } from "@/base/router/app-router";
import { UserService } from "@/base/session/user.service";
import { untilDrawn } from "@/base/utils/until-drawn";
import { BASE_CONFIG } from "@/config";
import { inject } from "@/registry";
import { NotificationFactory } from "@/ui/notification/notification.factory";

/** After that, somebody else may sit there. */
const MEANT_FOR = 10 * 60_000;

let forgetFormer = () => {};

/**
 * For everything that only somebody signed in can open: as soon as he is, it opens over his first page.
 * Resolves when the message was read.
 */
export function sayNotSignedIn(open: () => unknown): Promise<void> {
  const company = BASE_CONFIG.settings.serverTenantKey;
  const since = Date.now();
  forgetFormer();
  forgetFormer = appRouter.afterEach((_to, _from, failure) => {
    if (failure || !inject(UserService).signedIn()) return;
    forgetFormer();
    const isSameCompany = BASE_CONFIG.settings.serverTenantKey === company;
    if (isSameCompany && Date.now() - since < MEANT_FOR) void untilDrawn().then(open);
  });
  return inject(NotificationFactory).error(
    t("navigation.notification.error.body.not_signed_in"),
    t("navigation.notification.error.title.not_signed_in"),
  );
}
